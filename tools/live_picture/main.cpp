#include "engine/animation/figures.h"
#include "engine/data/scene_file.h"
#include "engine/render/board.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/canvas.h"
#include "engine/ui/picture.h"
#include "engine/ui/screens.h"
#include "game/shell/settings/mobile_game_settings.h"

#include <ctime>
#include <thread>

using namespace Engine;
using namespace Engine::Render;

namespace {

constexpr int Width = 1280, Height = 720, LensWidth = 480, LensHeight = 270;
constexpr float Step = 1 / 30.f, Settles = 3;    // seconds
constexpr Place Eye{{9.3f, 2.3f, 5.2f}, {}}, Lens{{10.9f, 2.3f, 5}, {}}, Wall{{8.9f, 2.75f, 0.3f}, {}};
constexpr int Pictures = 90, Recorded = 5;    // measured; every fifth is read back

/// Holds the second camera's board, and takes it away while that camera looks.
class Owner final : public Component {
public:
    Ref<Camera> lens;
    Ref<Board> board;

    void Created() override
    {
        Picture::Of(world).Before.Add<&Owner::Hide>(*this);
        Picture::Of(world).After.Add<&Owner::Show>(*this);
    }
    FIELDS(Owner, lens, board)

private:
    void Hide(Camera& camera) { board->hidden = &camera == lens.Get(); }
    void Show(Camera&) { board->hidden = false; }
};

/// The house with a second camera in its living room.
class Studio {
public:
    Studio() : world(std::make_shared<SceneFiles>())
    {
        Animation::Figures::Of(world);
        Ui::Screens::Of(world).Resize({Width, Height});
        if (!picture.OpenHidden(Width, Height)) std::exit(1);
        const SceneTask opening = world.scenes.Open("HouseRefinementV9");
        while (!opening.Done()) world.Step(Step);
        if (!opening.Error().empty()) std::exit((std::fprintf(stderr, "%s\n", opening.Error().c_str()), 1));

        Camera& eye = world.Create("Eye").Add<Camera>();
        eye.depth = 1000;
        eye.object.SetPlace({Eye.position, Euler(2, 186, 0)});
        lens = &world.Create("Second camera").Add<Camera>();
        lens->target = std::make_shared<Texture>(Texture::Kind::Live, LensWidth, LensHeight);
        lens->object.SetPlace({Lens.position, Euler(4, 212, 0)});
        Board& board = world.Create("Board").Add<Board>();
        board.texture = lens->target;
        board.object.SetPlace({Wall.position, Euler(0, 180, 0)});
        Owner& owner = board.object.Add<Owner>();
        owner.lens = *lens, owner.board = board;

        auto& canvas = world.Create("Screen").Add<Ui::Canvas>();
        auto& view = canvas.box.New("Live picture").Add<Ui::TextureView>();
        view.texture = lens->target;
        view.radius = 16;
        view.box.anchorLow = view.box.anchorHigh = {0.18f, 0.8f};
        view.box.extra = {LensWidth * 0.75f, LensHeight * 0.75f};
        for (float t = 0; t < Settles; t += Step) world.Step(Step);
    }

    void Save(const std::string& folder)
    {
        SavePicture(folder + "/screen.jpg", Width, Height, picture.Read());
        const SnapshotRef photo = lens->ReadNow();
        SavePicture(folder + "/camera.jpg", photo->width, photo->height, photo->pixels);
    }

    /// Work of all cores together is the steadiest measure on a machine that is shared with others.
    void Measure(const char* name, bool open, bool recorded)
    {
        const auto read = [](clockid_t clock) {
            timespec t;
            clock_gettime(clock, &t);
            return double(t.tv_sec) * 1000 + double(t.tv_nsec) / 1e6;
        };
        lens->SetEnabled(open);
        picture.Read();
        const double all = read(CLOCK_PROCESS_CPUTIME_ID);
        double own = 0, most = 0;
        std::vector<SnapshotRef> clip;
        for (int drawn = 0; drawn < Pictures;) {
            const std::uint64_t before = picture.Last().drawn;
            const double began = read(CLOCK_THREAD_CPUTIME_ID);
            picture.Show();
            const bool drew = picture.Last().drawn > before;
            if (recorded && drew && drawn % Recorded == 0) clip.push_back(lens->Read());
            const double took = read(CLOCK_THREAD_CPUTIME_ID) - began;
            own += took, most = std::max(most, took), drawn += drew;
            if (!drew) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        picture.Read();
        std::printf("%-20s all cores %6.1f ms a picture   own thread %5.2f ms, at most %5.2f\n", name,
                    (read(CLOCK_PROCESS_CPUTIME_ID) - all) / Pictures, own / Pictures, most);
        std::fflush(stdout);
    }

private:
    World world;
    Picture& picture = Picture::Of(world);
    Camera* lens;
};

}

/// A second camera in the living room: its live picture hangs on a board, which it doesn't see itself, and lies on the
/// screen. Saves both pictures in a folder and tells what the second camera costs.
int main(int count, char** words)
{
    if (count != 2 || words[1][0] == '-') return std::fputs("live-picture FOLDER\n", stderr), 2;
    Studio studio;
    studio.Save(words[1]);
    for (int round = 0; round < 3; round++) {
        studio.Measure("one camera", false, false);
        studio.Measure("the second one open", true, false);
        studio.Measure("and read back", true, true);
    }
}
