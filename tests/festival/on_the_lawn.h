#pragma once

#include "game/festival/cracker_commerce.h"
#include "game/festival/fireworks/purchased_firework_handle.h"
#include "game/festival/ignition/firework_preview_player.h"
#include "game/festival/ignition/held_lighter.h"
#include "game/festival/ignition/tavren_ignition_cinematic.h"
#include "game/festival/yard/purchased_firework_world.h"
#include "tests/family/at_home.h"

namespace KelboGame::Festival {

/// Keeps the record in memory.
struct Bag final : IPreviewProgressStore {
    PreviewProgress kept = PreviewProgress::New();

    PreviewProgress Load() override { return kept; }
    void Save(const PreviewProgress& progress) override { kept = progress; }
};

/// Tavren on a lawn, three fountains and three rockets in his bag, and Dadi with Mirvan a few steps away.
class OnTheLawn : public AtHome {
public:
    OnTheLawn()
    {
        auto& figure = *body.Get<Engine::Animation::Figure>();
        figure.always = true;                // no camera looks
        EXPECT_TRUE(figure.Has("Idle"));    // reads his motions, while they are found
        lighter.SetActive(false);
        lighter.Add<HeldLighter>().flame = Create("Flame", &lighter).Add<Engine::Particles::Line>();
        lighter.Get<HeldLighter>()->shine = lighter.Add<Engine::Render::Light>();
        ignition.lighter = lighter.Get<HeldLighter>();
        bag.kept.coins = 10'000;
        shop.emplace(bag);
        shop->OpenShop(true);
        for (const char* id : {Fountain, Rocket})
            for (int i = 0; i < 3; i++) EXPECT_TRUE(shop->BuyWithCoins(id, PurchaseLocation::Shop));
        const Engine::Restore made(Engine::Assets::made, MADE);
        fireworks.Configure(Engine::Load<ImportedFireworkLibrary>("Festival/FireworkLibrary"), man.Add<FireworkPreviewPlayer>(),
                            ignition, house, {{{8, 1, 8}, {3, 3, 3}}});
        fireworks.Bind(*shop, actions);
        fireworks.Message.Add<&OnTheLawn::Heard::Note>(heard);
        fireworks.Burst.Add<&OnTheLawn::Heard::Saw>(heard);
    }

    ~OnTheLawn() { fireworks.SetEnabled(false); }    // before his bag goes

    /// Until it stands there and may be lit. Gives its id, or 0.
    std::int32_t SetDown(const char* id)
    {
        if (!fireworks.TryPlace(id)) return 0;
        const auto unit = fireworks.Units()->back()->Id;
        for (int i = 0; i < 6000 && !fireworks.Prepared(unit); i++) {
            if (!fireworks.Busy()) std::this_thread::yield();    // sounds are read beside the game
            Step(Frame);
        }
        return fireworks.Prepared(unit) ? unit : 0;
    }

    struct Heard final : Engine::Component {
        std::vector<std::string> lines, bursts;

        void Note(const std::string& line) { lines.push_back(line); }
        void Saw(const std::string& product, Engine::Vec3) { bursts.push_back(product); }
    };

    static constexpr const char *Fountain = "anar", *Rocket = "rockets";

    Engine::Object& body = *man.Child("Model");
    Engine::Object& lighter = Create("Lighter", &body);
    TavrenIgnitionCinematic& ignition = body.Add<TavrenIgnitionCinematic>();
    Bag bag;
    std::optional<CrackerCommerce> shop;
    CrackerAppActionPreview actions{[this](const std::string& id) { return shop->Quantity(id); }};
    Heard& heard = Create("Ears").Add<Heard>();
    PurchasedFireworkWorld& fireworks = Create("Lawn").Add<PurchasedFireworkWorld>();
};

}
