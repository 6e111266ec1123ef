#include "game/family/voice/family_brain_self_test.h"

#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/enum_names.h"
#include "engine/data/files.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "engine/platform/recogniser.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/voice/family_hindi_tts.h"
#include "game/family/voice/family_voice_input.h"
#include "game/family/voice/voice_conversation.h"
#include "game/spoken/family_brain_session.h"

#include <fstream>
#include <mutex>
#include <sstream>

namespace KelboGame::Family {

using namespace Engine;
using Platform::Recogniser;

COMPONENT(FamilyBrainSelfTest)

namespace {

const AtStart boot(AtStart::AfterScene, FamilyBrainSelfTest::Boot);

constexpr const char* Script = "/brain-selftest.txt";
constexpr int Patience = 120;                                // seconds until there must be somebody to talk with
constexpr float PlayerPitch = 1, PlayerRate = 0.9f;          // of the sentences that stand for him
constexpr double GetsReady = 3, Hears = 12, Listens = 20;    // seconds
constexpr int Attempts = 4;
constexpr float Before = 1.3f;                     // metres
constexpr double Day = 1440, HalfPastTen = 630;    // game minutes

void Tell(const std::string& text) { Log::Plain("[FamilyBrainTest] " + text); }
const char* Word(bool yes) { return yes ? "True" : "False"; }

double Milliseconds()
{
    using namespace std::chrono;
    return duration<double, std::milli>(steady_clock::now().time_since_epoch()).count();
}

/// Megabytes that the program holds; "own" leaves out what it shares with its files.
struct Memory {
    long all = 0, own = 0;

    Memory()
    {
        long pages = 0, shared = 0;
        std::ifstream("/proc/self/statm") >> pages >> all >> shared;
        own = (all - shared) / PagesPerMb, all /= PagesPerMb;
    }
    static constexpr long PagesPerMb = 256;
};

std::string PhaseOf(const FamilyNpc& member)
{
    static constexpr auto names = ValueNames<FamilyPhase>(std::make_integer_sequence<int, 8>());
    return std::string(names[std::size_t(member.Phase())]);
}

}

/// What the phone's recogniser says, on its own threads.
struct FamilyBrainSelfTest::Probe {
    std::mutex mutex;
    std::string heard;
    int error = -1;
    bool ready = false, done = false;

    static Recogniser::Events Events(const std::shared_ptr<Probe>& probe)
    {
        Recogniser::Events events;
        events.ready = [probe] {
            const std::lock_guard lock(probe->mutex);
            probe->ready = true;
        };
        events.failed = [probe](int error) {
            const std::lock_guard lock(probe->mutex);
            probe->error = error, probe->done = true;
        };
        events.complete = [probe](const std::string& text) {
            const std::lock_guard lock(probe->mutex);
            probe->heard = text, probe->done = true;
        };
        return events;
    }
    bool Ready()
    {
        const std::lock_guard lock(mutex);
        return ready || done;
    }
    bool Done()
    {
        const std::lock_guard lock(mutex);
        return done;
    }
};

void FamilyBrainSelfTest::Boot(World& world)
{
    const auto& device = Platform::Device::Of(world);
    const std::string script = device.dataFolder + Script;
    if (!device.appId.ends_with(".perfqa") || !std::ifstream(script)) return;
    Object& home = world.Create("Family brain self-test");
    world.scenes.Keep(home);
    home.Add<FamilyBrainSelfTest>().file = script;
}

void FamilyBrainSelfTest::Started() { Start(Run()); }

Sequence FamilyBrainSelfTest::Run()
{
    std::istringstream script(Files::Read(file).value_or(""));
    Files::Delete(file);
    co_await RealSeconds(1);
    for (int tries = 0; !FindMember(); co_await RealSeconds(1)) {
        if (++tries < Patience) continue;
        Tell("no brain actor");
        co_return;
    }

    tts = FamilyHindiTts::Ensure(world);
    const double begun = Milliseconds();
    member->brain->Model(), member->brain->Book();
    Tell("model+replies load " + Text::Decimal(Milliseconds() - begun, 0) + " ms, mono " +
         std::to_string(Memory().own) + " MB");
    for (int waited = 0; waited < 40 && !tts->Ready(); waited++) co_await RealSeconds(0.25);
    Tell("tts " + tts->Status());

    session = std::make_shared<FamilyBrainSession>(member->brain);
    for (std::string line; std::getline(script, line);) {
        line = Text::Trimmed(line);
        if (!member || !life) break;    // they went with their scene
        if (line.starts_with("#mic ")) {
            co_await MicProbe(line.substr(5));
        } else if (line.starts_with("#loop ")) {
            std::vector<std::string> sentences{""};
            for (const char letter : line.substr(6))
                if (letter == '|') sentences.emplace_back();
                else sentences.back() += letter;
            co_await VoiceLoop(sentences);
        } else if (!line.empty()) {
            co_await Typed(line);
        }
    }
    const Memory memory;
    Tell("done, mono " + std::to_string(memory.own) + " MB, total " + std::to_string(memory.all) + " MB");
}

bool FamilyBrainSelfTest::FindMember()
{
    life = world.First<FamilyLife>();
    if (!life || !life->Ready()) return false;
    for (const auto& actor : life->actors)
        if (actor && actor->Live() && actor->brain) {
            member = actor;
            return true;
        }
    return false;
}

Sequence FamilyBrainSelfTest::Typed(std::string text)
{
    while (!life->Subtitle().empty() || life->ConversationActor()) co_await RealSeconds(0.3);
    const auto* point = member->Point();
    const FamilyBrainContext context{.place = FamilySpokenSituation::Capture(*member, false).place,
                                     .travelling = member->Phase() == FamilyPhase::Travelling,
                                     .following = member->Following(),
                                     .hour = life->Hour(),
                                     .activity = point ? point->activity : FamilyActivity::Leisure,
                                     .now = Clock().Real()};
    const double asked = Milliseconds();
    const FamilyBrainReply reply = session->Respond(text, context);
    const double thought = Milliseconds();
    co_await Synthesise(reply.speech, member->brain->ttsPitch, member->brain->ttsRate);
    Tell('"' + text + "\" -> " + reply.intent + " (" + Text::Decimal(reply.confidence, 2) + ") -> " + reply.subtitle +
         " | think " + Text::Decimal(thought - asked, 1) + " ms, voice " + Text::Decimal(Milliseconds() - thought, 0) +
         " ms, clip " + Text::Decimal(clip ? clip->Length() : 0, 1) + "s @" + std::to_string(clip ? clip->Rate() : 0) +
         " cues " + std::to_string(track.cues.size()));
    life->SpeakSynth(member.Get(), reply.subtitle, std::exchange(clip, {}), std::move(track));
    co_await RealSeconds(0.5);
}

Sequence FamilyBrainSelfTest::Synthesise(std::string text, float pitch, float rate)
{
    DropClip();
    track = {};
    answered = false;
    const bool taken = tts->Request(text, pitch, rate, [self = Ref(*this)](auto spoken, FamilySpeechTrack lips) {
        if (!self) return Release(spoken);
        self->clip = spoken, self->track = std::move(lips), self->answered = true;
    });
    if (taken) co_await Until([this] { return answered; });
}

void FamilyBrainSelfTest::PlayClip()
{
    if (!clip) return;
    if (!sound) sound = object.Add<Audio::Sound>();
    sound->placed = 0;
    sound->PlayOnce(clip);
}

void FamilyBrainSelfTest::DropClip()
{
    if (clip) Release(std::exchange(clip, {}));
}

Sequence FamilyBrainSelfTest::MicProbe(std::string sentence)
{
    co_await Synthesise(sentence, PlayerPitch, PlayerRate);
    const auto probe = std::make_shared<Probe>();
    std::string mode = "none";
    auto recogniser = Recogniser::Create(Recogniser::Kind::Usual, "hi-IN", Probe::Events(probe));
    if (recogniser) mode = recogniser->Start() ? "phone default" : "exception it doesn't start";
    for (double end = Clock().Real() + GetsReady; !probe->Ready() && Clock().Real() < end;) co_await RealSeconds(0.1);
    PlayClip();
    for (double end = Clock().Real() + Hears; !probe->Done() && Clock().Real() < end;) co_await RealSeconds(0.2);
    recogniser.reset();

    const std::unique_lock lock(probe->mutex);
    const std::string heard = probe->heard;
    Tell("MIC mode=" + mode + " ready=" + Word(probe->ready) + " error=" + std::to_string(probe->error) + " said=\"" +
         sentence + "\" heard=\"" + heard + '"');
    if (heard.empty()) co_return;
    const FamilyBrainReply reply = FamilyBrainSession(member->brain).Respond(heard, {});
    Tell("MIC reply -> " + reply.intent + " (" + Text::Decimal(reply.confidence, 2) + ") -> " + reply.subtitle);
}

void FamilyBrainSelfTest::StandBefore()
{
    const Place there = member->object.WorldPlace();
    const Vec3 ahead = there.rotation * Forward;
    life->player->object.SetPlace({there.position + ahead * Before, Look(Vec3(-ahead.x, 0, -ahead.z))});
}

Sequence FamilyBrainSelfTest::VoiceLoop(std::vector<std::string> sentences)
{
    const Ref<FamilyVoiceInput> input = world.First<FamilyVoiceInput>();
    if (!input || !life->player) {
        Tell("LOOP missing input/player");
        co_return;
    }
    while (!life->Subtitle().empty() || life->ConversationActor()) {
        life->CancelConversation();
        co_await RealSeconds(0.5);
    }

    const Ref<VoiceConversation> talk = VoiceConversation::Of(*life);
    for (int attempt = 1;; attempt++) {
        StandBefore();
        co_await RealSeconds(1.5);
        const bool begun = talk->BeginVoiceConversation(*member);
        const float distance = Distance(life->player->object.Position(), member->object.Position());
        Tell(std::string("LOOP begin=") + Word(begun) + " blocked=" + Word(talk->VoiceInteractionBlocked()) +
             " private=" + Word(member->IsPrivate()) + " canAddress=" + Word(member->CanAddressPlayer()) + " phase=" +
             PhaseOf(*member) + " dist=" + Text::Decimal(distance, 1) + " subtitle='" + life->Subtitle() + "'");
        if (begun) break;
        life->CancelConversation();
        co_await RealSeconds(3);
        if (attempt == Attempts) co_return;
        if (attempt > 1) continue;
        life->gameMinutes = std::floor(life->gameMinutes / Day) * Day + HalfPastTen;
        Tell("LOOP clock -> 10:30");
        co_await RealSeconds(25);
    }

    input->Toggle();
    for (std::size_t turn = 1; turn <= sentences.size(); turn++) {
        const std::string name = "LOOP turn " + std::to_string(turn) + ": ";
        co_await Synthesise(std::string(Text::Trimmed(sentences[turn - 1])), PlayerPitch, PlayerRate);
        const auto listens = [&] { return input->Listening() && input->ReadyForSpeech(); };
        const double from = Clock().Real();
        while (!listens() && Clock().Real() < from + Listens) co_await RealSeconds(0.1);
        Tell(name + "mic on=" + Word(input->InputEnabled()) + " listening=" + Word(listens()) + " after " +
             Text::Decimal(Clock().Real() - from, 1) + "s");
        co_await RealSeconds(0.3);
        PlayClip();
        const std::string before = talk->VoiceResponse();
        const double spoken = Clock().Real();
        const auto answer = [&] { return !talk->VoiceResponse().empty() && talk->VoiceResponse() != before; };
        while (!answer() && Clock().Real() < spoken + Listens) co_await RealSeconds(0.1);
        Tell(name + "heard=\"" + talk->VoiceTranscript() + "\" reply=\"" + talk->VoiceResponse() + "\" in " +
             Text::Decimal(Clock().Real() - spoken, 1) + "s");
        while (life->IsSpeaking(*member) || talk->BrainThinking()) co_await RealSeconds(0.1);
    }
    Tell(std::string("LOOP end: mic still on=") + Word(input->InputEnabled()));
    input->Cancel();
    life->CancelConversation();
}

}
