#include "engine/data/text.h"
#include "game/devices/shell/device_page.h"
#include "game/devices/shell/folders.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Chosen{0.12f, 0.4f, 0.8f, 0.13f}, Unseen{0, 0, 0, 0};
constexpr float ListLeft = 188;    // of what the folder holds

/// Shows what the devices keep as the drives of a computer.
class ExplorerPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        const float c = w - 200;
        Pane(on, h);
        Toolbar(on, c);
        Search(on, w, c);
        list = ui.Scroll(on, "Files", {ListLeft, 104, c, h - 181});
        entries = 0;
        if (path == Folders::Root) Drives(c);
        else Files(c);
        ui.Text(on, Count(entries, "items"), {190, h - 33, c - 20, 27}, {13, ui.Muted});
        if (path != Folders::Root) NewFolder(on, w, h, c);
    }

    void Go(const std::string& to)
    {
        earlier.push_back(std::exchange(path, to));
        query.clear();
        name.clear();
        shell.Render();
    }

    void Pane(Ui::Box& on, float h)
    {
        struct Place {
            const char *title, *path, *icon;
            float y;
        };
        constexpr Place places[] = {
            {"This PC", Folders::Root, "monitor", 16},    {"Documents", "C:/Documents", "notebook-pen", 64},
            {"Videos", "D:/Videos", "video", 108},        {"Pictures", "D:/Photos", "images", 152},
            {"Local Disk (C:)", "C:", "hard-drive", 216}, {"Local Disk (D:)", "D:", "hard-drive", 260},
            {"Local Disk (G:)", "G:", "hard-drive", 304}};
        Ui::Box& pane = ui.Panel(on, "Navigation pane", {0, 0, 176, h}, ui.Surface).box;
        for (const auto& [title, to, icon, y] : places) {
            const Colour& back = path == to ? Chosen : Unseen;
            const auto go = [this, to = to] { Go(to); };
            Ui::Box& button = shell.TapPanel(pane, title, {8, y, 160, 38}, back, go, DeviceUI::Rounded).box;
            ui.Icon(button, icon, 9, 8, 22);
            ui.Text(button, title, {40, 0, 112, 38}, {15});
        }
    }

    void Toolbar(Ui::Box& on, float c)
    {
        const auto back = [this] {
            path = earlier.back();
            earlier.pop_back();
            shell.Render();
        };
        const auto up = [this] { Go(Folders::Above(path)); };
        ui.Symbol(on, "Back", "arrow-left", {185, 7, 34, 35}, back, ui.Ink).SetUsable(!earlier.empty());
        ui.Symbol(on, "Up", "chevron-left", {223, 7, 34, 35}, up, ui.Ink).SetUsable(path != Folders::Root);
        ui.Panel(on, "Address bar", {268, 7, c - 94, 35}, ui.Surface, DeviceUI::Rounded);
        std::string shown = path;
        for (std::size_t at = 0; (at = shown.find('/', at)) != std::string::npos; at += 5)
            shown.replace(at, 1, "  >  ");
        ui.Text(on, shown, {280, 7, c - 113, 35}, {16, {}, false, {0, 0.5f}, 12}).wraps = false;
    }

    void Search(Ui::Box& on, float w, float c)
    {
        auto& field = shell.Input(on, "Search " + path, query, {ListLeft, 51, c - 42, 36});
        const auto search = [this, &field] {
            query = field.text();
            shell.Render();
        };
        field.submitted = search;
        ui.Symbol(on, "Search files", "search", {w - 49, 51, 36, 36}, search, ui.Ink);
    }

    void Entry(float c, const std::string& title, const std::string& details, const char* icon, DeviceUI::Action open,
               const Engine::TextureRef& picture = {})
    {
        const std::string wanted = Engine::Text::Lower(query);
        if (Engine::Text::Lower(title).find(wanted) == std::string::npos) return;
        entries++;
        Ui::Box& row = ui.Row(*list, title, c, 66);
        Ui::Box& button = shell.TapPanel(row, title, {0, 0, c, 62}, ui.Surface, std::move(open), DeviceUI::Rounded).box;
        if (picture) ui.PictureFit(button, picture, {12, 7, 78, 48});
        else ui.Icon(button, icon, 21, 11, 40, std::string_view(icon).starts_with("desk-") ? White : ui.Ink);
        ui.Text(button, title, {102, 5, c - 116, 28}, {17, {}, true, {0, 0.5f}, 13}).wraps = false;
        ui.Text(button, details, {102, 33, c - 116, 24}, {13, ui.Muted});
    }

    void Drives(float c)
    {
        const std::string used = "Vlogs - " + Megabytes(life.Library().UsedBytes()) + " MB of 128 MB used";
        const auto to = [this](const char* drive) { return [this, drive] { Go(drive); }; };
        Entry(c, "Local Disk (C:)", "Documents and pictures", "hard-drive", to("C:"));
        Entry(c, "Local Disk (D:)", used, "hard-drive", to("D:"));
        Entry(c, "Local Disk (G:)", "Projects", "hard-drive", to("G:"));
    }

    void Files(float c)
    {
        for (const std::string& folder : Folders::In(path, data.folders))
            Entry(c, folder, "File folder", "desk-files", [this, folder] { Go(path + "/" + folder); });
        if (path == "C:/Documents" || path == "G:/Projects")
            Entry(c, "Vlog plan.txt", "Text document", "desk-notes", [this] { state.OpenApp("Notes", true); });
        for (const Shared<DeviceClip>& clip : data.clips) {
            if (!Folders::Holds(path, *clip)) continue;
            const std::string what = clip->photo ? "Photo" : DeviceShell::FormatTime(clip->duration) + "  |  Video";
            const auto view = [this, clip] { life.Clips().View(clip, false); };
            Entry(c, clip->title, what, "file-video", view, life.Clips().Thumbnail(*clip));
        }
    }

    void NewFolder(Ui::Box& on, float w, float h, float c)
    {
        shell.Input(on, "Folder name", name, {ListLeft, h - 72, c - 140, 34},
                    [this](const std::string& typed) { name = typed; });
        ui.Button(on, "New folder", {w - 133, h - 72, 120, 34}, [this] {
            if (const char* refusal = Folders::Make(path, name, data.folders)) return state.Notify(refusal);
            state.SaveSettings();
            name.clear();
            shell.Render();
        });
    }

    std::string path = Folders::Root;
    std::vector<std::string> earlier;
    std::string query, name;    // of what is looked for; of the next folder
    Ref<Ui::Box> list;
    int entries = 0;
};

const DevicePage::Of<ExplorerPage> page("Explorer");

}

}
