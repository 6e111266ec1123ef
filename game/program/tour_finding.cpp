/*
 * Turns the words of a tour's line into tests and looks up what they speak of in the running game.
 * A condition is parsed once, and the test it gives back searches the world afresh whenever it is
 * asked, returning nothing when it holds and otherwise a text that says why not. Words that form
 * no condition fail at once, while an object or field that can't be found only makes the test not
 * hold yet.
 */
#include "engine/data/scene_file.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/screens.h"
#include "game/base/tour_word.h"
#include "game/program/tour.h"

#include <cmath>
#include <sstream>

/// What a tour finds in the game: objects, their fields, and what the screens show.
namespace KelboGame {

using namespace Engine;

namespace {

constexpr const char* signs[] = {"=", "!=", "<", ">", "<=", ">="};

/// Numbers are compared as numbers, all else as text.
bool Holds(const std::string& found, const std::string& sign, const std::string& wanted)
{
    const auto a = TourWord::AsNumber(found), b = TourWord::AsNumber(wanted);
    // The tolerance grows with the wanted number but never falls below 0.0001: for 17.5 it is
    // 0.00175, for 0.5 it is 0.0001.
    const bool equal = a && b ? std::fabs(*a - *b) <= 1e-4 * std::max(1., std::fabs(*b)) : found == wanted;
    if (sign == "=" || sign == "!=") return equal == (sign == "=");
    // Text has no order, so the four other signs never hold unless both sides are numbers.
    if (!a || !b) return false;
    // Only <= and >= take in the tolerance. The last branch stands for >=, which relies on
    // Condition having let no unknown sign through.
    return sign == "<" ? *a < *b : sign == ">" ? *a > *b : sign == "<=" ? *a < *b || equal : *a > *b || equal;
}

}

// Needs at least one word. The tests keep a pointer to this tour, so it has to outlive them.
Tour::Test Tour::Condition(std::vector<std::string> words) const
{
    if (words[0] == "shown")
        return [this, text = TourWord::Joined(std::span(words).subspan(1))]() -> std::optional<std::string> {
            if (FindLabel(text)) return {};
            return "no screen shows \"" + text + "\"";
        };
    if (words[0] == "gone" && words.size() == 2)
        return [this, name = words[1]]() -> std::optional<std::string> {
            if (!world.Find(name)) return {};
            return name + " is still there";
        };
    // The numbers are read here, once, while the object is searched for and measured at each
    // asking, so it may move or appear later.
    if (words.size() == 6 && words[1] == "near") {
        const Vec3 there{Number(words[2]), Number(words[3]), Number(words[4])};
        return [this, name = words[0], there, metres = Number(words[5])]() -> std::optional<std::string> {
            const Object* object = Find(name);
            if (object && Distance(object->Position(), there) < metres) return {};
            return object ? name + " is at " + *FieldText(object->Position(), "")
                          : "there is no object \"" + name + "\"";
        };
    }
    if (words.size() < 4 || std::find(std::begin(signs), std::end(signs), words[2]) == std::end(signs))
        Fail("a condition is OBJECT COMPONENT.FIELD = VALUE, OBJECT near X Y Z METRES, shown TEXT, or gone OBJECT");
    return [this, words, wanted = TourWord::Joined(std::span(words).subspan(3))]() -> std::optional<std::string> {
        try {
            const std::string found = FieldOf(words[0], words[1]);
            if (Holds(found, words[2], wanted)) return {};
            return words[0] + " " + words[1] + " is " + found + ", not " + words[2] + " " + wanted;
        } catch (const Failed& missing) {    // a wait may begin before its object is there
            // A misspelt name ends up here as well, so it reads as "not yet" with this text as the
            // reason.
            return missing.what();
        }
    };
}

/// "Tavren/Model": the parts of a path under the first object with that name.
const Object* Tour::Find(const std::string& path) const
{
    std::istringstream names(path);
    std::string name;
    std::getline(names, name, '/');
    const Object* found = world.Find(name);
    while (found && std::getline(names, name, '/')) found = found->Child(name);
    return found;
}

// Gives the field's value as text, or throws Failed with the part that is missing.
std::string Tour::FieldOf(const std::string& name, const std::string& field) const
{
    const Object* object = Find(name);
    if (!object) throw Failed("there is no object \"" + name + "\"");
    // Splits at the first dot: "ThirdPersonMotor.Motion" gives that type and the path "Motion",
    // and later dots stay in the path. Without a dot the path is empty; the min keeps substr from
    // starting past the end, where it would throw.
    const std::string type = field.substr(0, field.find('.')),
                      path = field.substr(std::min(type.size() + 1, field.size()));
    for (const auto& component : object->Components()) {
        if (component->Kind().name != type) continue;
        const auto known = SceneType::All().find(type);
        if (known == SceneType::All().end()) break;
        // The first component of the type decides; a second one of the same type is not asked.
        if (const auto text = known->second->tell(*component, path)) return *text;
        throw Failed(type + " doesn't list \"" + path + "\"");
    }
    throw Failed(name + " has no " + type);
}

/// With exactly this text, else with more around it.
const Ui::Label* Tour::FindLabel(const std::string& text) const
{
    const Ui::Label* found = nullptr;
    for (const Ui::Label* label : world.All<Ui::Label>()) {
        if (label->text() == text) return label;
        // Keeps the first partial match but goes on, since an exact one may follow: "Go" prefers a
        // later "Go" to an earlier "Go on".
        if (!found && label->text().find(text) != std::string::npos) found = label;
    }
    return found;
}

Vec2 Tour::PixelsOf(const std::vector<std::string>& words) const
{
    const Vec2 screen = Ui::Screens::Of(world).Size();
    // Two words that start with a number are a point counted from the top, but the screen's y runs
    // upwards: "100 200" on a height of 1080 becomes (100, 880).
    if (words.size() == 2 && TourWord::AsNumber(words[0])) return {Number(words[0]), screen.y - Number(words[1])};
    const std::string text = TourWord::Joined(words);
    Ui::Box* box = nullptr;
    if (const Ui::Label* label = FindLabel(text)) box = &label->box;
    for (const Ui::Control* control : world.All<Ui::Control>())    // many show no text, or have it beside them
        if (control->object.name == text) {
            // A control whose object bears the name wins over a label that shows the text.
            box = &control->box;
            break;
        }
    if (!box) Fail("no screen shows \"" + text + "\"");
    // Opposite corners, so their mean is the middle of the box.
    const auto corners = box->Corners();
    return box->OnCanvas()->ToScreen((corners[0] + corners[2]) * 0.5f);
}

}
