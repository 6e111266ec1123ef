#pragma once

#include "engine/ui/control.h"

namespace KelboGame::Family {

constexpr Engine::Colour ComicInk{0.055f, 0.07f, 0.08f, 1};
constexpr Engine::Colour ComicPaper{0.98f, 0.985f, 0.995f, 1};
constexpr Engine::Colour ReplyAccent{1, 0.78f, 0.19f, 1};

/// A speech bubble with cut corners and a tail to the left.
class ComicSpeechBubble final : public Engine::Ui::Graphic {
public:
    float outlineWidth = 2.5f;    // 0: none, for shadows

private:
    static constexpr uint32_t Points = 11;

    std::array<Engine::Vec2, Points> Rim(float inset) const;
    void Fill(Engine::Ui::MeshMaker& mesh) override;
};

/// Darkens the bottom of the picture, so that texts can be read on it.
class ComicBottomShade final : public Engine::Ui::Graphic {
    void Fill(Engine::Ui::MeshMaker& mesh) override;
};

/// One of a stack of reply ribbons that bend together.
class ComicReplyRibbon final : public Engine::Ui::Graphic {
public:
    float outlineWidth = 1.5f;

    void Configure(int index, float curve);
    bool Hits(Engine::Vec2 local) const override;

private:
    static constexpr int Segments = 24;
    struct Span {
        float left, right;
    };

    Span Edges(float depth, float inset) const;
    void Fill(Engine::Ui::MeshMaker& mesh) override;
    void Rows(float inset, Engine::Vec2* left, Engine::Vec2* right) const;

    int row = 0;          // 0 at the top
    float contour = 0;    // how far the stack bends
};

/// Gives a reply button a light push and lift.
class ComicReplyMotion final : public Engine::Component,
                               public Engine::Ui::HoverHandler,
                               public Engine::Ui::PressHandler {
public:
    void Entered(const Engine::Ui::Pointer&) override { Aim(1.01f); }
    void Left(const Engine::Ui::Pointer&) override { target = 1; }
    void Pressed(const Engine::Ui::Pointer&) override { Aim(0.97f); }
    void Released(const Engine::Ui::Pointer&) override { target = 1; }
    void Cancelled(const Engine::Ui::Pointer&) override { target = 1; }
    void Frame() override;
    void Disabled() override;

private:
    void Aim(float scale);
    float target = 1;
};

}
