#include "at_home.h"

#include "engine/render/camera.h"
#include "game/character/filming.h"

using Engine::Vec3;

namespace {

/// Tavren's phone, held before his face.
class Phone final : public Engine::Component, public KelboGame::Character::Filming {
public:
    bool recording = false, selfie = false;

    bool Recording() const override { return recording; }
    bool Selfie() const override { return selfie; }
    Engine::Render::Camera* Lens() const override { return lens.Get(); }

    Engine::Ref<Engine::Render::Camera> lens;
};

/// He stands there and films what lies before him, or himself and what lies behind.
class Filmed : public AtHome {
public:
    Filmed()
    {
        life.AutoConversations = false;
        mirvan.object.SetActive(false);
        Open();
        Run(1);
    }
    void Film(Vec3 from, bool selfie = false)
    {
        Stand(from);
        if (selfie) man.SetRotation(man.Rotation() * Engine::Turn(180, Engine::Up));
        lens.object.SetPlace({man.Position() + Vec3{0, 1.5f, 0}, Engine::Look(-from)});
        phone.selfie = selfie;
        phone.recording = true;
    }
    int LinesIn(double seconds)
    {
        int lines = 0;
        std::string last = life.Subtitle();
        Run(seconds, [&](double) {
            if (dadi.Phase() == FamilyPhase::Waiting) dadi.GoTo(dadi.home.Get());    // she'd like to stay
            if (std::exchange(last, life.Subtitle()) == life.Subtitle() || life.Subtitle().empty()) return;
            lines++;
            saidAt = dadi.object.Position();
        });
        return lines;
    }

    Vec3 saidAt;
    Phone& phone = Add<Phone>();
    Engine::Render::Camera& lens = Add<Engine::Render::Camera>();

private:
    const bool held = (phone.lens = lens, true);
};

}

TEST(FamilyNpc, SaysOneLineToTheCamera)
{
    Filmed house;
    house.Film({0, 0, 2});
    EXPECT_EQ(house.LinesIn(30), 1);
    house.phone.recording = false;
    house.Run(1);
    house.phone.recording = true;
    EXPECT_EQ(house.LinesIn(60), 0) << "so soon again";
    EXPECT_EQ(house.LinesIn(30), 1);
}

TEST(FamilyNpc, ComesIntoThePicture)
{
    for (const bool selfie : {false, true}) {
        SCOPED_TRACE(selfie ? "behind him who films himself" : "before the lens");
        Filmed house;
        house.Film({0, 0, 5.5f}, selfie);
        EXPECT_EQ(house.LinesIn(14), 1);
        EXPECT_LT(Engine::Distance(house.saidAt, house.man.Position()), 2.6f);
    }
}
