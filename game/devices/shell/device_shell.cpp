#include "game/devices/shell/device_shell.h"

#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour White{1, 1, 1, 1}, Tone{0.02f, 0.035f, 0.07f, 1};
constexpr float FadeIn = 0.12f;    // seconds

}

DevicePage::DevicePage(DeviceShell& shell)
    : shell(shell), life(shell.life), state(life.State()), data(life.Library().data), ui(shell.ui)
{}

std::map<std::string, DevicePage::Maker, std::less<>>& DevicePage::All()
{
    static std::map<std::string, Maker, std::less<>> all;
    return all;
}

DeviceShell::DeviceShell(DigitalLife& life) : life(life), ui(life.art), shade(*this), desktop(*this)
{
    ui.Click = [this] { this->life.ClickSound(); };
    BuildSheets();
    BuildPhone();
}

DeviceShell::~DeviceShell() = default;

void DeviceShell::Show(bool on)
{
    shown = on;
    for (const auto& canvas : {sheet, phoneSheet})
        if (canvas) canvas->SetEnabled(on);
    desktop.Show(on && life.LaptopOpen());
    if (on) Render();
}

Ui::Box& DeviceShell::Display() { return life.LaptopOpen() ? desktop.Display() : display->box; }

bool DeviceShell::InternetCovered() const { return life.LaptopOpen() ? desktop.MenuOpen() : shade.IsOpen(); }

DevicePage* DeviceShell::PageOf(const std::string& app)
{
    const auto maker = DevicePage::All().find(app);
    if (maker == DevicePage::All().end()) return nullptr;
    auto& kept = pages[app];
    if (!kept) kept = maker->second(*this);
    return kept.get();
}

void DeviceShell::Open(const std::string& app, const std::string& what)
{
    if (DevicePage* other = PageOf(app)) other->Show(what);
    life.State().OpenApp(app, true);
}

bool DeviceShell::Back() { return page && page->Back(); }

bool DeviceShell::TurnTo(const std::string& app)
{
    const bool isNew = app != drawn;
    drawn = app;
    if (isNew && page) page->Left();
    page = PageOf(app);
    return isNew;
}

void DeviceShell::Render()
{
    if (!shown) return;
    outdated = false;
    hint->text = "";
    life.Internet().Detach();
    if (!life.PhoneOpen() && !life.LaptopOpen()) return;    // it slides away with what it showed
    ShowClock();    // pages begin with it
    const bool isNew = TurnTo(life.State().CurrentApp());
    ui.Theme(life.Library().data.dark);
    pageSeen = !life.LaptopOpen() || desktop.Render(page);
    if (life.LaptopOpen()) return;
    if (const bool lies = page && page->Lying(); lies != lying) {
        lying = lies;
        BuildPhone();
    }

    using Ground = DevicePage::Ground;
    const Ground on = page ? page->On() : Ground::Paper;
    const bool shows = on == Ground::Wallpaper || on == Ground::DimWallpaper;
    wallpaper->object.SetActive(shows);
    tone->object.SetActive(shows);
    tone->colour = Engine::Faded(Tone, on == Ground::Wallpaper ? 0.2f : 0.72f);
    ground = shows ? Tone : on == Ground::Night ? page->Night() : ui.Paper;
    ink = on == Ground::Paper ? ui.Ink : White;

    DeviceUI::Clear(*body);
    arriving->alpha = isNew && reveal > 0 ? 0 : 1;
    if (page) page->Draw(*body, body->extra->x, body->extra->y);
}

void DeviceShell::UploadChanged() { outdated = page && page->ShowsUploads(); }

void DeviceShell::Frame()
{
    if (outdated && !life.Typing()) Render();
    const float seconds = life.Clock().UnscaledDelta();
    reveal = Engine::Towards(reveal, life.PhoneOpen() ? 1 : 0, 4 * seconds);
    phone->object.SetActive(reveal > 0);
    phoneSheet->touchable = life.PhoneOpen();
    ShowAround();
    if (reveal <= 0 && !life.LaptopOpen()) return;
    ShowClock();
    if (page && pageSeen && (life.PhoneOpen() || life.LaptopOpen())) page->Frame();
    if (life.LaptopOpen()) return desktop.Frame();
    arriving->alpha = Engine::Towards(arriving->alpha, 1, seconds / FadeIn);
    PlacePhone();
    shade.Frame();
    ShowStatus();
}

}
