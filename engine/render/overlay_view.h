#pragma once

#include "engine/render/sheets.h"

namespace Engine::Render {

/// The last step of a picture: the drawn world on the whole screen, and the overlays above it, pixel by pixel. Those that
/// lie in the room are drawn before, each into its texture.
class OverlayView {
public:
    OverlayView(Gpu& gpu, ShownTextures& textures, F::Material& screen, F::Material& overlay);
    ~OverlayView();

    void Resize(int width, int height) { screen.Resize(width, height); }
    void ShowWorld(F::Texture* picture, float2 share);    // of the texture that is drawn
    void Frame(float vignette);                           // darker corners
    void Update(bool overWorld);                          // takes what screens have changed
    void DrawInRoom();                                    // what has changed there; before a frame
    void Draw() { gpu.Draw(screen.view); }

private:
    struct InRoom {
        TextureRef into;
        std::unique_ptr<Sheets> sheets;
    };

    Gpu& gpu;
    ShownTextures& textures;
    F::Material& overlay;
    Sheets screen;
    std::vector<InRoom> room;
    utils::Entity quad;
    F::MaterialInstance* world;
    bool worldShown = true;
};

}
