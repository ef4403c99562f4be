#include "slots/wins/WinChips.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundManager.h"

namespace ZodaDerira2 {

static constexpr float cRollupDelay = 0.75f; // seconds from the start of the chips' flight until the win is claimed

WinChips ChipsOf(std::string_view level) {
    static const std::pair<std::string_view, WinChips> cLevels[] = {
        {"SMALL", {.explosion = {.path = "Prefabs/Celebration/ChipExplosionSmall", .seconds = 1}}},
        {"MEDIUM",
         {.explosion = {.path = "Prefabs/Celebration/ChipExplosionMedium", .seconds = 0.85f},
          .doober = {.path = "Prefabs/Celebration/WinDooberBigTrail", .seconds = 1.6f, .sound = "SFX_Doober_MedWin"}}},
        {"HUGE",
         {.explosion = {.path = "Prefabs/Celebration/ChipExplosionHuge",
                        .seconds = 1.5f,
                        .sound = "SFX_Explode_BigWin"},
          .doober = {.path = "Prefabs/Celebration/WinDooberHugeTrail",
                     .seconds = 1.65f,
                     .sound = "SFX_Doober_BigWin"}}},
        {"EPIC",
         {.explosion = {.path = "Prefabs/Celebration/ChipExplosionEpic",
                        .seconds = 1.5f,
                        .sound = "SFX_Explode_HugeWin"},
          .doober = {
              .path = "Prefabs/Celebration/WinDooberEpicTrail", .seconds = 2.5f, .sound = "SFX_Doober_HugeWin"}}}};
    for (const auto& [name, chips] : cLevels)
        if (name == level) return chips;
    return {};
}

namespace {

class ChipShow final : public Component {
public:
    static void Describe(DescriptionOf<ChipShow>& type) { type.Base<Component>(); }

    Routine Run(Ref<ShownClaim> claim, WinChips chips) {
        co_await SlotGame::CatchAndReport(Play(std::move(claim), std::move(chips)));
        GetWorld().Destroy(Owner());
    }

private:
    Routine Play(Ref<ShownClaim> claim, WinChips chips) {
        SlotGame& game = SlotGame::Of(*this);
        Ref<SceneObject> explosion, doober;
        co_await Build(chips.explosion, explosion,
                       {.parent = &Owner(), .anchor = AnchorLocation::MiddleCenter, .offset = chips.offset});
        if (chips.explosion.seconds > 0) {
            PlaySound(chips.explosion.sound);
            co_await TimeSpan::FromSeconds(chips.explosion.seconds);
        }
        co_await Build(chips.doober, doober, {.anchor = AnchorLocation::MiddleCenter});
        if (doober) {
            const SceneObject* target = game.Tags.Get("ChipBezierTarget");
            doober->SetWorldPosition(target ? target->WorldPosition() : Vec3());
        }
        PlaySound(chips.doober.sound);
        co_await TimeSpan::FromSeconds(chips.doober.seconds > 0 ? cRollupDelay : 0);
        claim->Claim();
    }
    Routine Build(ChipEffect effect, Ref<SceneObject>& built, BuildOptions where) {
        if (effect.path.empty()) co_return;
        if (effect.bundle.empty()) effect.bundle = "_common/zodaderira2";
        co_await BuildSceneObject(SlotGame::Of(*this), effect.bundle, effect.path, built, where);
    }
    void PlaySound(const std::string& name) {
        if (name.empty()) return;
        SlotGame::Of(*this).Service<SoundManager>().PlaySoundEffect("_tolvanex/_common/zodaderira2", "audio/" + name,
                                                                    {.Volume = 0.5f});
    }
};

} // namespace

Handle<SceneObject> ShowChips(SlotGame& game, const Ref<ShownClaim>& claim, const WinChips& chips) {
    const auto object = New<SceneObject>();
    object->Name = "WinChips";
    object->SetParent(game.View.Get());
    ChipShow& show = object->Add<ChipShow>();
    show.StartRoutine(show.Run(claim, chips));
    return object.Get();
}

} // namespace ZodaDerira2
