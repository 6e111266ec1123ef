#include "game/program/tour.h"

#include "engine/data/scene_file.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"
#include "game/base/tour_word.h"
#include "game/character/third_person_motor.h"

#include <cmath>
#include <sstream>

namespace KelboGame {

using namespace Engine;

struct Tour::Command {
    const char *name, *help;
    std::size_t least;    // words behind it
    std::function<void(Tour& tour, const std::vector<std::string>& words)> run;
};

namespace {

constexpr double Tap = 0.1, Stuck = 8;           // seconds
constexpr double Replans = 0.2;                  // seconds
constexpr float Near = 0.12f, Arrived = 0.3f;    // metres
constexpr float ToPeople = 1.25f;                // metres that he keeps from them
constexpr float BelowHead = 0.28f;               // metres: there are the hands
constexpr float ThingsHeight = 0.4f;             // metres: the middle of what has no head
constexpr float ThumbTurns = 12;                 // share of what is wrong, in a second
constexpr const char* keyNames[] = {
    "W",        "A",     "S",       "D",       "B",        "C",        "E",       "F",       "G",        "H",
    "K",        "L",     "M",       "P",       "R",        "T",        "V",       "X",       "Z",        "1",
    "2",        "3",     "Space",   "Shift",   "Enter",    "Escape",   "Left",    "Right",   "Up",       "Down",
    "PadSouth", "PadUp", "PadDown", "PadLeft", "PadRight", "PadNorth", "PadWest", "PadEast", "PadStick", "PadLookStick",
    "PadStart"};
static_assert(std::size(keyNames) == std::size_t(Key::Count));

std::vector<std::string> Words(std::istringstream line)
{
    std::vector<std::string> words;
    for (char c; line >> std::ws && line.get(c);) {
        if (c == '#') break;
        std::string word;
        if (c == '"') std::getline(line, word, '"');
        else line.putback(c), line >> word;
        words.push_back(word);
    }
    return words;
}

}

const std::vector<Tour::Command> Tour::own = {
    {"wait", "SECONDS CONDITION: at most so long; times count anew from its end", 2,
     [](Tour& tour, const std::vector<std::string>& words) {
         tour.patience = tour.Now() + tour.Number(words[0]);
         tour.waiting = tour.Condition({words.begin() + 1, words.end()});
     }},
    {"expect", "CONDITION", 1,
     [](Tour& tour, const std::vector<std::string>& words) {
         if (const auto wrong = tour.Condition(words)()) tour.Fail(*wrong);
     }},
    {"go",
     "X Y Z [straight] [running], or up to an OBJECT that may move: goes there, straight also where no way is known; "
     "times count anew from its end",
     1,
     [](Tour& tour, const std::vector<std::string>& words) {
         const bool runs = words.back() == "running", straight = words.size() > 3 && words[3] == "straight";
         tour.patience = INFINITY;    // whoever gets stuck says so
         if (const Object* object = TourWord::AsNumber(words[0]) ? nullptr : tour.world.Find(words[0])) {
             tour.waiting = tour.Go([there = Ref(*object)] { return there->Position(); }, ToPeople, {runs});
             return;
         }
         if (words.size() < 3) tour.Fail("there is no object \"" + words[0] + "\"");
         const Vec3 goal{tour.Number(words[0]), tour.Number(words[1]), tour.Number(words[2])};
         tour.waiting = tour.Go([goal] { return goal; }, Arrived, {runs, straight});
     }},
    {"drive", "X Z KPH [stop] [keys]: straight there in a vehicle, with thumbs, gamepad or keys; times count anew", 3,
     [](Tour& tour, const std::vector<std::string>& words) {
         const auto has = [&words](const char* word) { return std::ranges::count(words, word) > 0; };
         tour.patience = INFINITY;    // whoever gets stuck says so
         tour.waiting = tour.Drive({tour.Number(words[0]), 0, tour.Number(words[1])},
                                   {tour.Number(words[2]), has("keys"), has("stop")});
     }},
    {"put", "OBJECT X Y Z [YAW [PITCH ROLL]]: sets it there, as no thumb could in a short time", 4,
     [](Tour& tour, const std::vector<std::string>& words) {
         Object* object = tour.world.Find(words[0]);
         if (!object) tour.Fail("there is no object \"" + words[0] + "\"");
         const auto at = [&](std::size_t i) { return i < words.size() ? tour.Number(words[i]) : 0; };
         object->SetPlace({{at(1), at(2), at(3)}, Euler(at(5), at(4), at(6))});
     }},
    {"hold", "KEY SECONDS", 2,
     [](Tour& tour, const std::vector<std::string>& words) {
         const Key key = tour.KeyNamed(words[0]);
         tour.input.Feed(key, true);
         tour.Hold(tour.Number(words[1]), [&input = tour.input, key] { input.Feed(key, false); });
     }},
    {"again", "SECONDS COMMAND: so often, until the next `wait` is over", 2,
     [](Tour& tour, const std::vector<std::string>& words) {
         const Line line{tour.lines[tour.next].number, {}, {words.begin() + 1, words.end()}};
         tour.CommandOf(line);
         tour.repeated.push_back({tour.Number(words[0]), 0, line});
     }},
    {"tap", "X Y, as in a picture, or the name of a button, or a text on the screen", 1,
     [](Tour& tour, const std::vector<std::string>& words) { tour.Press(tour.PixelsOf(words), Tap); }},
    {"press", "SECONDS X Y, or a name as for `tap`: a finger stays there; on a phone there may be several", 2,
     [](Tour& tour, const std::vector<std::string>& words) {
         tour.Press(tour.PixelsOf({words.begin() + 1, words.end()}), tour.Number(words[0]), tour.FreeFinger());
     }},
    {"write", "TEXT, into the field that was tapped", 1,
     [](Tour& tour, const std::vector<std::string>& words) {
         tour.input.FeedTyping({TypingStep::Kind::Letters, TourWord::Joined(words)});
     }},
    {"drag", "X Y X2 Y2 SECONDS: a finger comes down here, is there at once, and stays so long", 5,
     [](Tour& tour, const std::vector<std::string>& words) {
         const auto at = [&](std::size_t i) { return tour.PixelsOf({words[i], words[i + 1]}); };
         const int finger = tour.FreeFinger();
         tour.input.FeedTouch(finger, PointerStep::Kind::Pressed, at(0));
         tour.input.FeedTouch(finger, PointerStep::Kind::Moved, at(2));
         const auto lift = [&input = tour.input, to = at(2), finger] {
             input.FeedTouch(finger, PointerStep::Kind::Lifted, to);
         };
         tour.Hold(tour.Number(words[4]), lift, finger);
     }},
    {"erase", "COUNT characters from its end", 1,
     [](Tour& tour, const std::vector<std::string>& words) {
         tour.input.FeedTyping({TypingStep::Kind::End});
         for (float left = tour.Number(words[0]); left > 0; left--) tour.input.FeedTyping({TypingStep::Kind::Back});
     }},
    {"look", "X Y: the mouse moves by so many pixels, its right button held", 2,
     [](Tour& tour, const std::vector<std::string>& words) {
         tour.input.FeedMouse(PointerStep::MouseRight, true);
         tour.input.FeedMouse(tour.input.Mouse() + Vec2{tour.Number(words[0]), -tour.Number(words[1])});
         tour.Hold(0, [&input = tour.input] { input.FeedMouse(PointerStep::MouseRight, false); });
     }},
    {"shot",
     "FILE.png [YAW METRES [OBJECT]]: a close-up of the player or of somebody or something else, 0 from ahead, 90 from his right, or another side when a wall is there; "
     "a * in its name counts",
     1,
     [](Tour& tour, const std::vector<std::string>& words) {
         tour.shot = words[0];
         if (const std::size_t star = words[0].find('*'); star != std::string::npos) {
             const std::string count = std::to_string(1000 + ++tour.counted);
             tour.shot->replace(star, 1, count.substr(1));
         }
         if (words.size() > 2)
             tour.side = {tour.Number(words[1]), tour.Number(words[2]), words.size() > 3 ? words[3] : ""};
     }},
    {"restart", ": the game ends and begins anew, with what was saved", 0,
     [](Tour& tour, const std::vector<std::string>&) {
         tour.world.Quit();
         const SceneTask again = tour.world.scenes.Open(tour.world.scenes.All().front()->path);
         tour.patience = INFINITY;
         tour.waiting = [again]() -> std::optional<std::string> {
             if (again.Done()) return {};
             return "the game still starts";
         };
     }},
    {"quit", "", 0, [](Tour& tour, const std::vector<std::string>&) { tour.next = tour.lines.size(), tour.held.clear(); }},
};

/// Its own, and those that features bring along.
const std::vector<Tour::Command>& Tour::Commands()
{
    static const std::vector<Command> all = [] {
        std::vector<Command> found = own;
        for (const auto& [name, word] : TourWord::All())
            found.push_back({name.c_str(), word.help, word.least, [&word](Tour& tour, const TourWord::Words& words) {
                                 if (Test wait = word.run(tour.world, words)) {
                                     tour.waiting = std::move(wait);
                                     tour.patience = INFINITY;
                                 }
                             }});
        return found;
    }();
    return all;
}

std::vector<std::string> Tour::Options(const std::string& text)
{
    std::istringstream all(text);
    for (std::string line; std::getline(all, line);)
        if (std::vector<std::string> words = Words(std::istringstream(line)); !words.empty() && words[0] == "with")
            return {words.begin() + 1, words.end()};
    return {};
}

std::string Tour::Help()
{
    std::string text = "A tour may begin with a line of options, \"with --hour 17.5\". Then each line has a command, "
                       "behind \"at SECONDS\" or not:\n";
    for (const Command& command : Commands()) text += std::string("  ") + command.name + " " + command.help + "\n";
    return text + "A condition is OBJECT COMPONENT.FIELD = VALUE (or != < > <= >=), OBJECT near X Y Z METRES, "
                  "shown TEXT, or gone OBJECT.\n";
}

Tour::Tour(World& world, const std::string& text, std::string file)
    : world(world), input(world.Use<Input>()), file(std::move(file))
{
    std::istringstream all(text);
    int number = 0;
    for (std::string written; std::getline(all, written);) {
        Line line{++number, {}, Words(std::istringstream(written))};
        if (line.words.empty() || line.words[0] == "with") continue;
        next = lines.size();
        lines.push_back(line);    // already, so that a fault names it
        if (line.words[0] == "at") {
            if (line.words.size() < 3) Fail("\"at\" needs a time and a command");
            lines.back().at = Number(line.words[1]);
            lines.back().words.erase(lines.back().words.begin(), lines.back().words.begin() + 2);
        }
        CommandOf(lines.back());
    }
    next = 0;
}

void Tour::Fail(const std::string& what) const
{
    const std::size_t line = waiting ? next - 1 : std::min(next, lines.size() - 1);
    throw Failed(file + ":" + std::to_string(lines[line].number) + ": " + what);
}

const Tour::Command& Tour::CommandOf(const Line& line) const
{
    for (const Command& command : Commands()) {
        if (line.words[0] != command.name) continue;
        if (line.words.size() <= command.least) Fail(line.words[0] + " " + command.help);
        return command;
    }
    Fail("there is no command \"" + line.words[0] + "\"");
}

void Tour::Play()
{
    try {
        PlayOn();
    } catch (const Failed&) {
        throw;
    } catch (const std::exception& wrong) {    // a word of somebody else's doesn't know the line
        Fail(wrong.what());
    }
}

void Tour::PlayOn()
{
    for (std::size_t i = 0; i < held.size();) {
        if (Now() < held[i].until) i++;
        else {
            held[i].release();
            held.erase(held.begin() + std::ptrdiff_t(i));
        }
    }
    while (true) {
        if (waiting) {
            if (const auto wrong = waiting()) {
                if (Now() >= patience) Fail("waited in vain: " + *wrong);
                for (std::size_t i = 0; i < repeated.size(); i++) {
                    if (Now() < repeated[i].due) continue;
                    repeated[i].due = Now() + repeated[i].seconds;
                    const Line line = repeated[i].line;
                    CommandOf(line).run(*this, {line.words.begin() + 1, line.words.end()});
                }
                return;
            }
            waiting = nullptr;
            repeated.clear();
            for (Held& other : held) other.until -= Now();
            start = world.clock.Unscaled();
        }
        if (shot || next == lines.size() || Now() < lines[next].at.value_or(0)) return;    // one picture a frame
        const Line& line = lines[next];
        CommandOf(line).run(*this, {line.words.begin() + 1, line.words.end()});
        if (next < lines.size()) next++;
    }
}

std::optional<Tour::Shot> Tour::TakeShot()
{
    if (!shot) return {};
    Shot taken{*std::exchange(shot, {}), {}};
    if (side) taken.from = BesideHim(*std::exchange(side, {}));
    return taken;
}

Place Tour::BesideHim(const Side& from) const
{
    const Character::OrbitCamera* camera = world.First<Character::OrbitCamera>();
    const Object* whom = !from.whom.empty() ? Find(from.whom) : camera ? camera->target.Get() : nullptr;
    const auto* figure = whom ? whom->Below<Animation::Figure>() : nullptr;
    const Object* head = figure ? figure->Bone("Head") : nullptr;
    if (!whom) Fail("nobody is there who could be taken");
    const Vec3 middle = head ? head->Position() - Up * BelowHead : whom->Position() + Up * ThingsHeight;
    const auto hides = [&](const Physics::Collider& c) { return !c.object.IsUnder(*whom); };
    const auto towards = [&](float yaw) {
        return Turn(Heading(whom->Rotation() * Forward) + yaw, Up) * Vec3{0, 0.25f, 1};
    };
    for (const float turn : {0.f, -60.f, 60.f, 120.f, -120.f, 180.f}) {    // where no wall is between
        const Vec3 way = towards(from.yaw + turn);
        if (!Physics::Space::Of(world).Ray(middle, way, from.metres, {Physics::WorldLayers, false, hides}))
            return {middle + way * from.metres, Look(-way)};
    }
    return {middle + towards(from.yaw) * from.metres, Look(-towards(from.yaw))};
}

/// Along the walkable area. Like a player he turns his thumb until the man goes the right way.
Tour::Test Tour::Go(std::function<Vec3()> where, float near, Gait gait)
{
    const Character::OrbitCamera* camera = world.First<Character::OrbitCamera>();
    if (!camera || !camera->target) Fail("nobody is there who could go");
    struct Progress {
        Navigation::Path path;
        double planned = -1, since = 0;    // when he looked for the way, and last came nearer
        float left = INFINITY;             // metres
        float thumb = 0;                   // degrees from "ahead"
    };
    const auto progress = std::make_shared<Progress>();
    progress->since = Now();
    return [this, where, near, gait, progress, camera = Ref(*camera)]() -> std::optional<std::string> {
        auto& [path, planned, since, left, thumb] = *progress;
        const Vec3 at = camera->target->Position();
        Vec3 goal = where();
        if (gait.straight) goal.y = at.y;    // nobody knows the ground there
        if (Distance(at, goal) < near) {
            Steer({}, false);
            return {};
        }
        if (Now() - planned > Replans) {    // people push him aside, and whoever runs misses corners
            planned = Now();
            if (gait.straight) path.corners = {at, goal};
            else if (!Navigation::Map::Of(world).FindPath(at, goal, Navigation::Ways, path) || !path.Complete())
                Fail("there is no way from " + *FieldText(at, "") + " to " + *FieldText(goal, ""));
            if (path.Length() < left - Near) left = path.Length(), since = Now();
            if (Now() - since > Stuck) Fail("he got stuck at " + *FieldText(at, ""));
        }
        Vec3 way;
        for (std::size_t i = 1; i < path.corners.size() && Length(way) < Near; i++)
            way = Vec3{path.corners[i].x - at.x, 0, path.corners[i].z - at.z};
        const float wrong = Wrap(Heading(way) - Heading(camera->target->Rotation() * Forward));
        thumb += wrong * Ease(ThumbTurns, world.clock.Delta());
        Steer({std::sin(thumb / DegreesPerRadian), std::cos(thumb / DegreesPerRadian)}, gait.runs);
        return "he is not there yet";
    };
}

/// A phone's stick lies under the left thumb; how far it is pushed says whether he runs.
void Tour::Steer(Vec2 push, bool runs)
{
    if (!Platform::Device::Of(world).phone) {
        input.FeedStick(push);
        input.Feed(Key::Shift, runs);
        return;
    }
    const Vec2 screen = Ui::Screens::Of(world).Size(), thumb = screen * Vec2{0.18f, 0.3f};
    const bool pushes = Length(push) > 0;
    if (pushes && !steers) input.FeedTouch(Thumb, PointerStep::Kind::Pressed, thumb);
    if (pushes) input.FeedTouch(Thumb, PointerStep::Kind::Moved, thumb + push * ((runs ? 0.13f : 0.08f) * screen.y));
    if (!pushes && steers) input.FeedTouch(Thumb, PointerStep::Kind::Lifted, thumb);
    steers = pushes;
}

void Tour::Hold(double seconds, std::function<void()> release, int finger)
{
    held.push_back({Now() + seconds, std::move(release), finger});
}

/// Besides those that walk and drive.
int Tour::FreeFinger() const
{
    int finger = Thumb + 3;
    while (std::ranges::count(held, finger, &Held::finger) > 0) finger++;
    return finger;
}

float Tour::Number(const std::string& word) const
{
    const auto number = TourWord::AsNumber(word);
    if (!number) Fail("\"" + word + "\" is no number");
    return float(*number);
}

Key Tour::KeyNamed(const std::string& name) const
{
    const auto found = std::find(std::begin(keyNames), std::end(keyNames), name);
    if (found == std::end(keyNames)) Fail("there is no key \"" + name + "\"");
    return Key(found - std::begin(keyNames));
}

void Tour::Press(Vec2 at, double seconds, int finger)
{
    if (Platform::Device::Of(world).phone) {
        input.FeedTouch(finger, PointerStep::Kind::Pressed, at);
        Hold(
            seconds, [this, at, finger] { input.FeedTouch(finger, PointerStep::Kind::Lifted, at); }, finger);
    } else {
        input.FeedMouse(at);
        input.FeedMouse(PointerStep::MouseLeft, true);
        Hold(seconds, [this] { input.FeedMouse(PointerStep::MouseLeft, false); });
    }
}

}
