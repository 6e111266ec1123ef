#include "engine/platform/window.h"

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/platform/haptics.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <functional>

namespace Engine::Platform {

namespace {

constexpr int BackgroundNap = 100, BuzzLasts = 80;    // milliseconds

struct Place {
    int code;
    Key key;
};

constexpr Place board[] = {
    {SDL_SCANCODE_W, Key::W},           {SDL_SCANCODE_A, Key::A},
    {SDL_SCANCODE_S, Key::S},           {SDL_SCANCODE_D, Key::D},
    {SDL_SCANCODE_B, Key::B},           {SDL_SCANCODE_C, Key::C},
    {SDL_SCANCODE_E, Key::E},           {SDL_SCANCODE_F, Key::F},
    {SDL_SCANCODE_G, Key::G},           {SDL_SCANCODE_H, Key::H},
    {SDL_SCANCODE_K, Key::K},           {SDL_SCANCODE_L, Key::L},
    {SDL_SCANCODE_M, Key::M},           {SDL_SCANCODE_P, Key::P},
    {SDL_SCANCODE_R, Key::R},           {SDL_SCANCODE_T, Key::T},
    {SDL_SCANCODE_V, Key::V},           {SDL_SCANCODE_X, Key::X},
    {SDL_SCANCODE_Z, Key::Z},           {SDL_SCANCODE_1, Key::One},
    {SDL_SCANCODE_2, Key::Two},         {SDL_SCANCODE_3, Key::Three},
    {SDL_SCANCODE_SPACE, Key::Space},   {SDL_SCANCODE_LSHIFT, Key::Shift},
    {SDL_SCANCODE_RETURN, Key::Enter},  {SDL_SCANCODE_KP_ENTER, Key::Enter},
    {SDL_SCANCODE_ESCAPE, Key::Escape}, {SDL_SCANCODE_AC_BACK, Key::Escape},    // the phone's back key
    {SDL_SCANCODE_LEFT, Key::Left},     {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},         {SDL_SCANCODE_DOWN, Key::Down},
};

constexpr Place pad[] = {
    {SDL_CONTROLLER_BUTTON_A, Key::PadSouth},
    {SDL_CONTROLLER_BUTTON_X, Key::PadWest},
    {SDL_CONTROLLER_BUTTON_Y, Key::PadNorth},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, Key::PadStick},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, Key::PadLookStick},
    {SDL_CONTROLLER_BUTTON_START, Key::PadStart},
    {SDL_CONTROLLER_BUTTON_B, Key::PadEast},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, Key::PadUp},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, Key::PadDown},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, Key::PadLeft},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, Key::PadRight},
};

constexpr struct {
    int code;
    TypingStep::Kind kind;
} editing[] = {
    {SDL_SCANCODE_RETURN, TypingStep::Kind::Enter},   {SDL_SCANCODE_KP_ENTER, TypingStep::Kind::Enter},
    {SDL_SCANCODE_BACKSPACE, TypingStep::Kind::Back}, {SDL_SCANCODE_DELETE, TypingStep::Kind::Delete},
    {SDL_SCANCODE_LEFT, TypingStep::Kind::Left},      {SDL_SCANCODE_RIGHT, TypingStep::Kind::Right},
    {SDL_SCANCODE_UP, TypingStep::Kind::Up},          {SDL_SCANCODE_DOWN, TypingStep::Kind::Down},
    {SDL_SCANCODE_HOME, TypingStep::Kind::Home},      {SDL_SCANCODE_END, TypingStep::Kind::End},
};

void Feed(Input& input, std::span<const Place> places, int code, bool down)
{
    for (const Place& place : places)
        if (place.code == code) input.Feed(place.key, down);
}

/// Only a context knows what draws here, and the renderer keeps its own to itself. False: none can be made.
bool InContext(const std::function<void()>& ask)
{
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    const SDL_GLContext context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (context) {
        ask();
        SDL_GL_DeleteContext(context);
    }
    if (window) SDL_DestroyWindow(window);
    return context;
}

}

struct Window::Devices {
    SDL_Window* window = nullptr;
    SDL_GameController* pad = nullptr;    // the first one that is connected
    SDL_Haptic* motor = nullptr;
    const bool phone = std::string_view(SDL_GetPlatform()) == "Android";
    std::vector<SDL_FingerID> fingers;    // a finger's number is its place here, from 1; 0 marks a free one

    void Shake(const Haptics::Pulse& pulse) const    // a pad without motors ignores it
    {
        const auto strength = [](float share) { return Uint16(Hold01(share) * 0xffff); };
        if (pad) SDL_GameControllerRumble(pad, strength(pulse.low), strength(pulse.high), Uint32(pulse.seconds * 1000));
    }

    /// The motor of a phone itself. Other machines list wheels and pedals in its place.
    void Buzz()
    {
        if (!phone) return;
        if (!motor && SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0) motor = SDL_HapticOpen(0);
        if (motor && SDL_HapticRumbleInit(motor) == 0) SDL_HapticRumblePlay(motor, 1, BuzzLasts);
    }

    int NumberOf(SDL_FingerID finger, bool lifts)
    {
        auto place = std::find(fingers.begin(), fingers.end(), finger);
        if (place == fingers.end()) place = std::find(fingers.begin(), fingers.end(), 0);
        if (place == fingers.end()) place = fingers.insert(place, finger);
        *place = lifts ? 0 : finger;
        return int(place - fingers.begin()) + 1;
    }
};

Window::Window(const std::string& title, Vec2 pixels) : devices(std::make_unique<Devices>()), size(pixels)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");    // a finger is no mouse and a mouse no finger
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");    // it goes back in the game, not out of it
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (!devices->phone) setenv("SDL_VIDEODRIVER", "x11", 1);    // what the renderer draws on, whatever is preferred
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0)
        throw IoError(std::string("No window can be opened: ") + SDL_GetError());
    // His terminal closes: SDL ends the game in good order, unless nohup has started it.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    devices->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(pixels.x),
                                       int(pixels.y), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!devices->window) {
        const std::string why = SDL_GetError();
        SDL_Quit();
        throw IoError("No window can be opened: " + why);
    }
    SDL_StopTextInput();
}

Window::~Window()
{
    if (devices->pad) SDL_GameControllerClose(devices->pad);
    if (devices->motor) SDL_HapticClose(devices->motor);
    SDL_DestroyWindow(devices->window);
    SDL_Quit();
}

std::string Window::Graphics()
{
    constexpr unsigned int Renderer = 0x1F01;    // as OpenGL numbers it
    std::string name;
    InContext([&] {
        using Tell = const char* (*)(unsigned int);
        const auto tell = reinterpret_cast<Tell>(SDL_GL_GetProcAddress("glGetString"));
        const char* told = tell ? tell(Renderer) : nullptr;
        if (told) name = told;
    });
    return name;
}

bool Window::KnowsOpenGl(int major, int minor)
{
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, major);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
    const bool made = InContext([] {});
    SDL_GL_ResetAttributes();
    return made;
}

SDL_Window* Window::Native() const { return devices->window; }

void Window::Browse(const std::string& address)
{
    if (SDL_OpenURL(address.c_str())) Log::Warning(address + " can't be shown: " + SDL_GetError());
}

void Window::Resize(Vec2 pixels) { SDL_SetWindowSize(devices->window, int(pixels.x), int(pixels.y)); }

void Window::Listen(World& world)
{
    Input& input = world.Use<Input>();
    if (input.editing != bool(SDL_IsTextInputActive())) input.editing ? SDL_StartTextInput() : SDL_StopTextInput();
    if (const auto pulse = Haptics::Of(world).Take()) devices->Shake(*pulse);
    if (Haptics::Of(world).TakeBuzz()) devices->Buzz();
    SDL_Event event;
    if (world.InBackground() && SDL_WaitEventTimeout(&event, BackgroundNap)) Hear(event, world, input);
    while (SDL_PollEvent(&event)) Hear(event, world, input);
    int width, height;
    SDL_GetWindowSizeInPixels(devices->window, &width, &height);
    size = {float(width), float(height)};
}

void Window::Hear(const SDL_Event& event, World& world, Input& input)
{
    const auto pixel = [this](int x, int y) {    // mice are told in points, which may be larger than pixels
        int width, height;
        SDL_GetWindowSize(devices->window, &width, &height);
        return Vec2{float(x) * size.x / float(width), size.y - float(y) * size.y / float(height)};
    };
    if (event.type == SDL_QUIT) closed = true;
    if (deaf) return;
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        if (!event.key.repeat) Feed(input, board, event.key.keysym.scancode, event.type == SDL_KEYDOWN);
        if (event.type == SDL_KEYDOWN && event.key.keysym.scancode >= SDL_SCANCODE_F1 &&
            event.key.keysym.scancode <= SDL_SCANCODE_F12)
            functionKey = event.key.keysym.scancode - SDL_SCANCODE_F1 + 1;
        for (const auto& key : editing)
            if (event.type == SDL_KEYDOWN && key.code == event.key.keysym.scancode) input.FeedTyping({key.kind});
        break;
    case SDL_TEXTINPUT: input.FeedTyping({TypingStep::Kind::Letters, event.text.text}); break;
    case SDL_MOUSEMOTION: input.FeedMouse(pixel(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        const int button = event.button.button == SDL_BUTTON_LEFT     ? PointerStep::MouseLeft
                           : event.button.button == SDL_BUTTON_RIGHT  ? PointerStep::MouseRight
                           : event.button.button == SDL_BUTTON_MIDDLE ? PointerStep::MouseMiddle
                                                                      : 0;
        if (button) input.FeedMouse(button, event.type == SDL_MOUSEBUTTONDOWN);
        break;
    }
    case SDL_MOUSEWHEEL: input.FeedWheel(event.wheel.preciseY); break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        const auto kind = event.type == SDL_FINGERDOWN ? PointerStep::Kind::Pressed
                          : event.type == SDL_FINGERUP ? PointerStep::Kind::Lifted
                                                       : PointerStep::Kind::Moved;
        input.FeedTouch(devices->NumberOf(event.tfinger.fingerId + 1, event.type == SDL_FINGERUP), kind,
                        {event.tfinger.x * size.x, (1 - event.tfinger.y) * size.y});
        break;
    }
    case SDL_CONTROLLERDEVICEADDED:
        if (!devices->pad) devices->pad = SDL_GameControllerOpen(event.cdevice.which);
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        if (devices->pad && SDL_GameControllerFromInstanceID(event.cdevice.which) == devices->pad) {
            SDL_GameControllerClose(std::exchange(devices->pad, nullptr));
            for (int i = 0; i < SDL_NumJoysticks() && !devices->pad; i++)    // another one may lie there
                if (SDL_IsGameController(i)) devices->pad = SDL_GameControllerOpen(i);
            input.LoseFocus();    // whatever it held is let go
        }
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP: Feed(input, pad, event.cbutton.button, event.type == SDL_CONTROLLERBUTTONDOWN); break;
    case SDL_CONTROLLERAXISMOTION: {
        const auto axis = [this](SDL_GameControllerAxis which) {
            return float(SDL_GameControllerGetAxis(devices->pad, which)) / SDL_JOYSTICK_AXIS_MAX;
        };
        input.FeedStick({axis(SDL_CONTROLLER_AXIS_LEFTX), -axis(SDL_CONTROLLER_AXIS_LEFTY)});
        input.FeedLookStick({axis(SDL_CONTROLLER_AXIS_RIGHTX), -axis(SDL_CONTROLLER_AXIS_RIGHTY)});
        input.FeedTriggers({axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT), axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT)});
        break;
    }
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED: world.Focus(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: input.LoseFocus(), world.Focus(false); break;
        case SDL_WINDOWEVENT_MINIMIZED: input.LoseFocus(), world.Pause(true); break;
        case SDL_WINDOWEVENT_RESTORED: world.Pause(false); break;
        }
        break;
    case SDL_APP_LOWMEMORY: world.LowMemory(); break;
    }
}

}
