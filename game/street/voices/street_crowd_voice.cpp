#include "game/street/voices/street_crowd_voice.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "game/base/loading.h"
#include "game/character/filming.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/household/family_life.h"
#include "game/family/speech/family_dialogue_voice.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/interior_audio.h"

/// How a line is chosen, begins and ends.
namespace KelboGame::Street {

using namespace Engine;
using Audio::Clip;

COMPONENT(StreetCrowdVoice)

namespace {

constexpr int Kinds = 8;                                     // that have several lines
constexpr float Begins = 18, Ends = 24;                      // metres from the player
constexpr double Breath = 1.2, LoadsFor = 8, Barred = 75;    // seconds

bool Urgent(StreetVoiceEvent kind) { return kind <= StreetVoiceEvent::Collision; }

}

void StreetCrowdVoice::Created()
{
    if (!IsThere<StreetVoiceBank>("voices/street")) return SetEnabled(false);    // a machine without voices
    bank = Load<StreetVoiceBank>("voices/street");
    if (!bank) return SetEnabled(false);
    previous.assign(bank->profiles.size() * Kinds, -1);
    for (int profile = 0; profile < std::ssize(bank->profiles); profile++)    // whoever shouts does so at once
        for (int kind = 0; Urgent(StreetVoiceEvent(kind)); kind++)
            for (const auto& clip : *bank->Lines(profile, StreetVoiceEvent(kind)))
                if (clip) clip->Load();
    source = object.Add<Audio::Sound>();
    source->min = 2, source->max = 30, source->falloff = Audio::Sound::Falloff::Linear;
    source->muffled = true;
}

void StreetCrowdVoice::Started()
{
    city = world.First<CityPedestrians>(), traffic = world.First<CityTraffic>();
    player = city ? city->player : traffic ? traffic->player : nullptr;
    commerce = world.First<Town::CityCommerce>();
    household = world.First<Family::FamilyLife>();
    if (household) heard = &household->StreetDialogue;
    family = world.First<Family::FamilyDialogueVoice>();
    camera = world.First<Character::Filming>();
    environment = world.First<Vehicles::InteriorAudio>();
    listener = world.First<Audio::Listener>();
}

bool StreetCrowdVoice::PlayerOnFoot() const { return !commerce || !commerce->DrivingVehicle(); }

bool StreetCrowdVoice::MaySpeak() const
{
    return Live() && player && !Loading && Clock().scale > 0 && !(family && family->Active()) &&
           !(traffic && traffic->InWorkZone(player->Position()));
}

int StreetCrowdVoice::ProfileOf(const StreetPedestrian& who) const
{
    const int named = bank->Named(who.voice);
    return named >= 0 ? named : bank->SelectProfile(std::uint32_t(who.Personality()), who.feminineVoice);
}

bool StreetCrowdVoice::TrySpeak(StreetPedestrian& who, StreetVoiceEvent kind)
{
    if (!Live() || !who.object.InPlay() || who.Fallen()) return false;
    if (!Play(ProfileOf(who), kind, {who.Head(), who.object})) return false;
    walker = who, driver = {};
    return true;
}

bool StreetCrowdVoice::TrySpeak(TrafficAgent& agent, StreetVoiceEvent kind)
{
    const TrafficOccupant* person = agent.Driver();
    if (!Live() || !agent.object.InPlay() || agent.CinematicHeld() || !person || !person->Ready() || person->Fallen())
        return false;
    const int named = bank->Named(person->voice);
    const int profile = named >= 0 ? named : bank->SelectProfile(agent.VoiceIdentity(), person->feminineVoice);
    if (!Play(profile, kind, {person->VoiceHead(), agent.object, !agent.Vehicle().TwoWheeled()})) return false;
    driver = agent, walker = {};
    return true;
}

bool StreetCrowdVoice::MayBeHeard(const StreetVoiceBank::VehicleLine& line) const
{
    if (!line.clip || line.clip->Now() == Clip::State::Failed || line.caption.empty()) return false;
    const auto known = heard->Lines.find(line.caption);
    return known == heard->Lines.end() || double(known->second.availableAt) <= Clock().Now();
}

StreetVoiceBank::Choice StreetCrowdVoice::Choose(int profile, StreetVoiceEvent kind)
{
    if (int(kind) >= Kinds) {
        const auto line = bank->Reaction(profile, kind);
        return MayBeHeard(line) ? StreetVoiceBank::Choice{0, line.clip, line.caption} : StreetVoiceBank::Choice{};
    }
    const StreetVoiceBank::Clips* lines = bank->Lines(profile, kind);
    if (!lines || lines->empty()) return {};
    const int last = previous[std::size_t(profile * Kinds + int(kind))], count = int(lines->size());
    if (!Urgent(kind)) return PickAmbientLine(profile, kind, last);
    int line = Dice.Below(count);
    if (line == last && count > 1) line = (line + 1 + Dice.Below(count - 1)) % count;
    return {line, (*lines)[std::size_t(line)]};
}

StreetVoiceBank::Choice StreetCrowdVoice::PickAmbientLine(int profile, StreetVoiceEvent kind, int last) const
{
    return bank->PickAmbient(profile, kind, last, Family::FamilyFestivalSettings::CurrentSeason(), *heard,
                             Clock().Now());
}

/// Who shouts cuts off small talk; all others wait until it is quiet.
bool StreetCrowdVoice::Play(int profile, StreetVoiceEvent kind, const Mouth& mouth)
{
    if (kind == StreetVoiceEvent::Festival && !Family::FamilyFestivalSettings::RadodoActive()) return false;
    if (!MaySpeak() || !mouth.head || Distance(mouth.head->Position(), player->Position()) > Begins) return false;
    const bool interrupts = Urgent(kind) && speaker.head && !Urgent(lastEvent);
    if (!interrupts && (speaker.head || Clock().Now() < nextVoice)) return false;
    const StreetVoiceBank::Choice choice = Choose(profile, kind);
    if (!choice.clip || choice.clip->Now() == Clip::State::Failed) return false;
    if (Urgent(kind) && choice.clip->Now() != Clip::State::Loaded) return choice.clip->Load(), false;

    Stop();
    if (int(kind) < Kinds) previous[std::size_t(profile * Kinds + int(kind))] = choice.line;
    speaker = mouth, lastEvent = kind, caption = choice.caption, releases = !Urgent(kind);
    obstructed = false, nextRay = 0;
    source->clip = choice.clip;
    source->speech = PlayerOnFoot();    // no engine sinks whenever somebody talks beside the road
    object.SetPosition(speaker.head->Position());
    Hear(true);
    loading = choice.clip->Now() != Clip::State::Loaded;
    if (!loading) return Begin(), true;
    choice.clip->Load();
    loadDeadline = Clock().Unscaled() + LoadsFor;
    return true;
}

/// From now on nobody says that again for a while.
void StreetCrowdVoice::Begin()
{
    const double now = Clock().Now();
    loading = false, played++;
    nextVoice = now + source->clip->Length() + Breath;
    source->Play();
    lastCaption = caption;
    if (caption.empty()) return;
    auto& line = heard->Lines[caption];
    line.plays += line.plays < INT32_MAX;
    line.availableAt = float(now + Barred);
    caption.clear();
}

bool StreetCrowdVoice::StillThere() const
{
    if (!speaker.head || !player || Distance(speaker.head->Position(), player->Position()) > Ends) return false;
    if (walker) return walker->object.InPlay() && !walker->Fallen();
    return driver && driver->object.InPlay() && !driver->CinematicHeld() && driver->Driver() &&
           !driver->Driver()->Fallen();
}

void StreetCrowdVoice::LateFrame()
{
    TickAmbientDialogue();
    if (!speaker.head && !source->clip) return;
    const bool stands = Clock().scale <= 0;
    if (!StillThere() || (!stands && !MaySpeak())) return Stop();
    if (std::exchange(paused, stands) != stands) stands ? source->Pause() : source->Resume();
    if (stands) return;
    if (loading) {
        const Clip::State state = source->clip->Now();
        if (state == Clip::State::Failed || Clock().Unscaled() >= loadDeadline) return Stop();
        if (state != Clip::State::Loaded) return;
        Begin();
    }
    if (!source->Playing()) return Stop();
    if (walker) walker->Speaks = true;
    object.SetPosition(speaker.head->Position());
    Hear(false);
}

void StreetCrowdVoice::Stop()
{
    if (source) {
        source->Stop();
        if (releases && source->clip) source->clip->Unload();
        source->clip = {};
    }
    if (walker) walker->Speaks = false;
    speaker = {}, driver = {}, walker = {};
    caption.clear();
    loading = paused = releases = false;
}

}
