/*
 * Kills a playing process at random moments and checks that its saves survive. Crash forks a
 * player for each round; Play opens the shared folder, takes turns and reports each saved turn
 * through a pipe. After the kill Crash reads the last report, opens the folder as a new Progress
 * and compares coins, note, journal and clip files with it. The folder stays the same for all
 * rounds, so each player goes on from what the last one left.
 */
#include "engine/data/dates.h"
#include "engine/maths/random.h"
#include "game/devices/creator/creator_channel.h"
#include "game/devices/creator/vlog_archive.h"
#include "game/devices/device_library.h"
#include "game/town/city_wallet.h"
#include "tests/temp_folder.h"
#include "tools/ledger/command.h"

#include <csignal>
#include <cstdio>
#include <sys/wait.h>

namespace {

using namespace KelboGame;

/// What a player has: each turn brings a note with its number, a coin for a video, and a new recording for an old one.
struct Progress {
    // The wallet works on store and the channel on library, so the members must stay declared in
    // this order.
    explicit Progress(const std::string& folder)
        : store(folder), wallet(store, Town::CityWallet::DefaultKey, 0), library(folder + "/devices"), channel(library)
    {
        if (library.data.channel.empty())
            library.data.channel.push_back(
                std::make_shared<Devices::CreatorVideo>(Devices::CreatorVideo{.id = Engine::Id::New()}));
    }

    Engine::Preferences store;
    Town::CityWallet wallet;
    Devices::DeviceLibrary library;
    Devices::CreatorChannel channel;

    Devices::CreatorVideo& Video() const { return *library.data.channel[0]; }
    int Coins() const { return wallet.data.coins; }
    int Note() const { return std::atoi(library.data.notes.c_str()); }
    void Film()
    {
        auto clip = std::make_shared<Devices::DeviceClip>(Devices::DeviceClip{.id = Engine::Id::New()});
        Devices::VlogWriter file(library.ClipPath(clip->id));
        file.Add(0, "a picture");
        clip->bytes = file.Finish();
        if (!library.Add(clip)) throw std::runtime_error(library.error);
        if (library.data.clips.size() > 3) library.Delete(library.data.clips.back());
    }
    /// Each clip has its file, and nobody else's lie there.
    bool ClipsWhole() const
    {
        // Drafts count as files too: three clips with three .tkv and one .pending make 4, not 3,
        // and fail.
        std::size_t files = 0;
        for (const auto& file : std::filesystem::directory_iterator(library.root))
            files += file.path().extension() == ".tkv" || file.path().extension() == ".pending";
        for (const auto& clip : library.data.clips) Devices::VlogArchive(library.ClipPath(clip->id));
        return files == library.data.clips.size();
    }
    bool Whole() const
    {
        const auto& journal = wallet.data.transactions;
        // Coins come from the one video, one a turn, so the journal's first balance and the sum
        // paid for the video must both equal them. earned is set before the claim, so it may be
        // one ahead but must not be behind.
        return library.error.empty() && (Coins() == 0 || (!journal.empty() && journal[0].balance == Coins())) &&
               wallet.CreatorPaid(Video().id) == Coins() && Video().earned >= Coins() && ClipsWhole();
    }
};

/// Plays until it is killed, and tells each turn once it is saved.
[[noreturn]] void Play(const std::string& folder, int tell)
{
    Progress progress(folder);
    progress.wallet.data.vehicles.resize(20, {.id = "car", .dents = std::vector<Vehicles::VehicleDent>(12)});
    const auto say = [tell](int turn) {
        if (write(tell, &turn, sizeof turn) != sizeof turn) _exit(1);
    };
    // Tells that the folder is open; Crash starts its random wait only after this.
    say(0);
    for (int turn = progress.Coins() + 1;; turn++) {
        progress.library.data.notes = std::to_string(turn) + std::string(20'000, '.');
        progress.Video().earned = turn;
        if (turn % 2) progress.library.QueueSave();
        progress.library.CompletePendingSave();
        const bool paid = progress.channel.Claim(&progress.wallet).done;
        if (!paid || !progress.library.error.empty()) _exit(1);
        // Told only after the claim succeeded, so a turn that was told must be found later. A kill
        // during the filming that follows can't undo that.
        say(turn);
        progress.Film();
    }
}

bool HasDraftSince(std::filesystem::file_time_type when, const std::string& folder)
{
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".tmp" && file.last_write_time() > when) return true;
    return false;
}

int Crash(const Command::Arguments& words)
{
    const int kills = words.empty() ? 1000 : std::stoi(words[0]);
    const TempFolder folder;
    Engine::Random random(std::uint64_t(Engine::Dates::Utc()));
    int coins = 0, note = 0, inTheMiddle = 0;    // as they were saved last
    for (int kill = 1; kill <= kills; kill++) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe to the player");
        const auto began = std::filesystem::file_time_type::clock::now();
        const pid_t player = fork();
        if (player == 0) Play(folder / "", ends[1]);
        // Without this the reading loop below would not see the pipe's end and would hang once the
        // player is dead.
        close(ends[1]);
        int turn = 0;
        if (read(ends[0], &turn, sizeof turn) != sizeof turn) throw std::runtime_error("the player didn't begin");
        usleep(unsigned(random.FromTo(0, 60'000)));
        ::kill(player, SIGKILL);
        int ended = 0;
        // The status tells a kill from a player that gave up with _exit, which counts as a
        // failure.
        waitpid(player, &ended, 0);
        while (read(ends[0], &turn, sizeof turn) == sizeof turn) coins = note = turn;
        close(ends[0]);

        inTheMiddle += HasDraftSince(began, folder / "");
        const Progress found(folder / "");
        const int underWay = coins + 1;
        // The kill may fall between saving and telling, so one turn more is allowed, for coins and
        // note separately: after a told 7 each may be 7 or 8, but not 6 or 9.
        const bool kept =
            (found.Coins() == coins || found.Coins() == underWay) && (found.Note() == note || found.Note() == underWay);
        if (!WIFSIGNALED(ended) || !found.Whole() || !kept) {
            std::printf("Kill %d: %d coins and note %d were saved, %d and %d are there. %s\n", kill, coins, note,
                        found.Coins(), found.Note(), found.library.error.c_str());
            return 1;
        }
        // The turn under way may have been saved, so the next round measures from what was found.
        coins = found.Coins();
        note = found.Note();
    }
    std::printf("%d kills, %d of them while a file was half written. All %d turns that were saved are there.\n", kills,
                inTheMiddle, coins);
    return 0;
}

const Command crash("crash", "[KILLS]  kills the game while it saves, and looks whether anything is lost", Crash);

}
