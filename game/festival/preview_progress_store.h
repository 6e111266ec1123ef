#pragma once

#include "game/festival/preview_progress.h"
#include "game/town/city_wallet.h"

namespace KelboGame::Festival {

/// Where the festival's record is kept. Both throw when they can't.
class IPreviewProgressStore {
public:
    virtual ~IPreviewProgressStore() = default;
    virtual PreviewProgress Load() = 0;    // a fresh one when nothing was saved yet
    virtual void Save(const PreviewProgress& progress) = 0;
};

/// In the city's save, so that coins and crackers change together.
class WalletStore final : public IPreviewProgressStore {
public:
    explicit WalletStore(Town::CityWallet& wallet) : wallet(wallet) {}
    PreviewProgress Load() override;
    void Save(const PreviewProgress& progress) override;

private:
    Town::CityWallet& wallet;
};

/// In a file of its own, for a shop that has no town around it.
class PreviewFileProgressStore final : public IPreviewProgressStore {
public:
    explicit PreviewFileProgressStore(std::string path) : path(std::move(path)) {}
    PreviewProgress Load() override;
    void Save(const PreviewProgress& progress) override;

    std::string RecoveryNotice;    // for the player, after a start from the backup

private:
    const std::string path;
    bool unreadable = false;    // the file: the next save puts it aside, and leaves the backup alone
};

}
