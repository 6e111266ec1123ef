/*
 * Buys the same offer twice in a pocket wallet, first while FullDisk is in force and then without
 * it. After each try it prints the wallet in memory and one loaded afresh from the same folder, so
 * that the two can be compared.
 */
#include "engine/data/text.h"
#include "tests/full_disk.h"
#include "tools/ledger/command.h"
#include "tools/ledger/pocket.h"

namespace {

using KelboGame::Town::CityWallet;

void Show(const CityWallet& wallet)
{
    std::printf("  %s coins, owns", Engine::Text::Grouped(wallet.data.coins).c_str());
    for (const std::string& id : wallet.data.owned) std::printf(" %s", id.c_str());
    if (wallet.data.owned.empty()) std::printf(" nothing");
    std::puts("");
    for (const auto& line : wallet.data.transactions)
        std::printf("  %s  %-32s %+7d -> %d\n", line.time.substr(0, 19).c_str(), line.title.c_str(), line.amount,
                    line.balance);
}

int Buy(const Command::Arguments& words)
{
    const std::string offer = words.empty() ? "tavren-k580" : words[0];
    const int price = words.size() > 1 ? std::stoi(words[1]) : 15'000;
    Pocket pocket;
    const auto show = [&](const char* when, const std::string& answer) {
        std::printf("%s: %s\n", when, answer.c_str());
        Show(pocket.wallet);
        std::puts("After a restart");
        // A second Preferences on the folder has to go by what was written there, as a restarted
        // game would.
        Engine::Preferences disk(pocket.folder / "");
        Show(CityWallet(disk, CityWallet::DefaultKey, 25'000));
    };
    std::string answer;
    {
        // Lives only in this block, so it is gone before show runs; answer is declared outside to
        // outlast it.
        const FullDisk full(300);    // room for a line of the log, but not for the save
        answer = pocket.wallet.Buy(offer, price, true).message;
    }
    show("The disk is full", answer);
    show("There is room again", pocket.wallet.Buy(offer, price, true).message);
    return 0;
}

const Command buy("buy", "[OFFER [PRICE]]  buys something, first while nothing can be saved", Buy);

}
