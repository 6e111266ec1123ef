#include "game/festival/preview_progress_store.h"

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/record.h"
#include "game/town/firecracker_record.h"

#include <filesystem>

namespace KelboGame::Festival {

namespace Files = Engine::Files;

namespace {

PreviewProgress ReadFile(const std::string& path)
{
    const auto text = Files::Read(path);
    if (!text) throw Engine::IoError("There is no " + path);
    PreviewProgress progress = PreviewProgress::Read(*text);
    progress.MigrateCatalog();
    progress.Validate();
    return progress;
}

}

namespace {

const bool tells = [] {
    Town::FirecrackersMakeSense = [](const std::string& record) {
        PreviewProgress progress;
        try {
            progress = PreviewProgress::Read(record);
            progress.MigrateCatalog();
            progress.Validate();
            return true;
        } catch (const UnsupportedSave&) {    // a newer game's, unless what each one knows has got lost
            return progress.stock.empty() || progress.HasFirst();
        } catch (const Engine::BadData&) {
            return false;
        }
    };
    return true;
}();

}

PreviewProgress WalletStore::Load()
{
    const std::string& text = wallet.data.firecrackerInventory;
    PreviewProgress progress = text.empty() ? PreviewProgress::New() : PreviewProgress::Read(text);
    progress.coins = wallet.data.coins;
    return progress;
}

void WalletStore::Save(const PreviewProgress& progress)
{
    const Town::BankAnswer answer = wallet.SaveFirecrackers(Engine::Write(progress), progress.coins);
    if (!answer) throw std::runtime_error(answer.message);
}

PreviewProgress PreviewFileProgressStore::Load()
{
    const std::string backup = path + ".bak";
    const bool exists = std::filesystem::exists(path);
    if (!exists && !std::filesystem::exists(backup)) return PreviewProgress::New();
    try {
        return ReadFile(path);
    } catch (const UnsupportedSave&) {
        unreadable = true;
        throw;
    } catch (const std::exception& e) {
        unreadable = exists;
        Engine::Log::Error(path + ": " + e.what());
    }
    try {
        PreviewProgress progress = ReadFile(backup);
        RecoveryNotice = "Recovered the previous preview save.";
        return progress;
    } catch (const std::exception& e) {
        Engine::Log::Error(backup + ": " + e.what());
        throw Engine::BadData("Preview save could not be read. Existing files were preserved.");
    }
}

void PreviewFileProgressStore::Save(const PreviewProgress& progress)
{
    progress.Validate();
    if (unreadable) {
        Files::SetAside(path);
        unreadable = false;
    }
    Files::ReplaceKeepingBackup(path, Engine::Write(progress, Engine::JsonWriter::Style::Indented));
}

}
