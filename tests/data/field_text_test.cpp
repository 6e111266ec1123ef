#include "engine/data/scene_file.h"
#include "tests/test_world.h"

using namespace Engine;

namespace {

struct Needs {
    float energy = 0.5f, thirst = 1;

    FIELDS(Needs, energy, thirst)
};
class Sleeper final : public Component {
public:
    enum class Mood { Calm, Cross };

    std::string task = "Rest on the sofa";
    Mood mood = Mood::Cross;
    std::vector<Vec3> path{{1, 0, 0}, {2.5f, 0, -3}};
    Needs needs;
    Ref<Object> bed;
    Ref<Sleeper> neighbour;
    bool Asleep() const { return !neighbour; }

    FIELDS(Sleeper, task, mood, path, needs, bed, neighbour, Asleep)
};
COMPONENT(Sleeper)

}

TEST(FieldText, TellsEveryListedField)
{
    TestWorld world;
    auto& sleeper = world.Add<Sleeper>();
    sleeper.bed = world.Create("Bed by the window");
    struct { const char* field; std::optional<std::string> text; } cases[] = {
        {"task", "Rest on the sofa"}, {"mood", "1"}, {"needs.energy", "0.5"}, {"needs", "0.5 1"}, {"path.count", "2"},
        {"path[1].z", "-3"}, {"path[1]", "2.5 0 -3"}, {"bed", "Bed by the window"}, {"neighbour", "none"},
        {"Asleep", "true"}, {"path[2]", {}}, {"path[", {}}, {"path[1", {}}, {"path[99999999999999999999]", {}}, {"needs.hunger", {}},
        {"task.length", {}}, {"nothing", {}}};
    for (const auto& c : cases)
        EXPECT_EQ(SceneType::All().at("Sleeper")->tell(sleeper, c.field), c.text) << c.field;
}
