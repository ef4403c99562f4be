#include "features/room/single/SingleZidorCard.h"

#include "core/logging/QzLogger.h"
#include "core/reflection/EnumTraits.h"
#include "features/room/scene/ZidorRoomPresentation.h"
#include "game/EventDomains.h"
#include "screens/ui/effects/LootVomitTarget.h"
#include "screens/ui/widgets/Placing.h"

namespace Brackwen::Client {

static constexpr TimeSpan cLongestJackpot = TimeSpan::FromSeconds(5);

void SingleZidorCard::Describe(DescriptionOf<SingleZidorCard>& type) {
    using Self = SingleZidorCard;
    type.Base<ZidorCard>();
    type.Constructor<>();
    type.Field("_singleLayoutParent", &Self::_singleLayoutParent);
    type.Field("_singleImageParent", &Self::_singleImageParent);
    type.Field("_progressBarGrid", &Self::_progressBarGrid);
    type.Field("singleRoomImageItemTemplate", &Self::singleRoomImageItemTemplate);
    type.Field("_frameCanvas", &Self::_frameCanvas);
    type.Method("OnPopulateProgressBarComplete", &Self::OnPopulateProgressBarComplete);
}

void SingleZidorCard::SetUp() {
    ZidorCard::SetUp();
    _actions.On(_actionRegistry, this,
                {{"play_singleroom_card_progress_fly_animation", &SingleZidorCard::OnFlyToCounter},
                 {"single_item_fly_to_brief_case_animation", &SingleZidorCard::OnFlyToBox},
                 {"start_singleroom_card_progress_update_amount_animation", &SingleZidorCard::OnCountStarted},
                 {"finish_singleroom_card_progress_update_amount_animation", &SingleZidorCard::OnCountFinished},
                 {"single_room_reveal_full_image", &SingleZidorCard::OnRevealed},
                 {"single_room_play_reveal_full_image_animation", &SingleZidorCard::OnPlayReveal},
                 {"single_room_update_mini_card", &SingleZidorCard::OnUpdateMiniCard},
                 {"royal_charm_diamond_start_fly", &SingleZidorCard::OnCharmStartsToFly},
                 {"royal_charm_spade_start_fly", &SingleZidorCard::OnCharmStartsToFly},
                 {"royal_charm_oval_start_fly", &SingleZidorCard::OnCharmStartsToFly}});
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::ZidorSim(), {this, &SingleZidorCard::OnZidor});
    StartRoutine(PlacePictures());
}

void SingleZidorCard::SetupCamera(Camera* camera) {
    ZidorCard::SetupCamera(camera);
    if (_frameCanvas) _frameCanvas->_camera = camera;
}

void SingleZidorCard::OnPopulateProgressBarComplete() {
    for (LootVomitTarget* target : _progressBarGrid->GetAllBelow<LootVomitTarget>()) target->TargetCamera = WorldCamera;
}

// Waits for the grid to lay out the spaces, because the pictures are placed over them.
Routine SingleZidorCard::PlacePictures() {
    const auto* grid = _zidorSpaceParent->Get<ResizeGridLayout>();
    for (int32_t frames = CardIndex < 2 ? 50 : 100; frames > 0 && grid && !grid->HasResized(); --frames)
        co_await EndOfFrame();
    for (int32_t i = 0; i < _card->SingleImages->Count(); ++i) {
        const auto image = _card->SingleImages->At<SingleImageModel>(i);
        const Ref<SceneObject> item = singleRoomImageItemTemplate->Instantiate(_singleImageParent.Get());
        item->Name = Format("SingleImage_{0}", image->Index);
        PlacePicture(*item, *image);
        if (auto* container = item->Get<RelativeBindingContainer>())
            container->SetRelativeKeyPrefix(DataKeyRoot::Parse(Format(".SingleImages[{0}]", i)));
    }
}

void SingleZidorCard::PlacePicture(SceneObject& item, const SingleImageModel& image) const {
    const auto space = [&](const Vector2<float>& at) -> const SceneObject& {
        return *_zidorSpaceParent->Children().at(static_cast<size_t>(at.x * 5 + at.y));
    };
    const SceneObject &first = space(image.startPosition), &last = space(image.endPosition);
    const Vec3 from = first.WorldPosition(), to = last.WorldPosition();
    item.SetWorldPosition({(from.x + to.x) / 2, (from.y + to.y) / 2, (from.z + to.z) / 2});
    const Vec2 apart = last.Place.position - first.Place.position; // includes the gaps between the spaces
    item.Place.size = first.Area.size + Vec2{std::abs(apart.x), std::abs(apart.y)};
}

Ref<ProtoSingleZidorRoomData> SingleZidorCard::RoomData() const {
    const auto room = Room();
    return room ? room->SingleRoomData.Proto() : nullptr;
}

Ref<LootVomitData> SingleZidorCard::CreateFlight(const SingleRoomCardProgressFlyAnimParam& picture,
                                                 const std::string& target, LootVomitType type) const {
    const auto flight = CreateBurst(*picture.OriginPos, target, picture.ItemSprite, 1, type);
    flight->Size = picture.ItemSize;
    return flight;
}

static LootVomitType FindLootVomitType(const std::string& name) {
    for (const Enumerator& type : EnumTraits<LootVomitType>::Values())
        if (type.name == name) return static_cast<LootVomitType>(type.value);
    return LootVomitType::Linear;
}

void SingleZidorCard::OnFlyToCounter(const SingleRoomCardProgressFlyAnimParam& picture) {
    const auto room = RoomData();
    if (picture.CardIndex != CardIndex || !picture.OriginPos || !room) return;
    const auto flight =
        CreateFlight(picture, Format("singleroom_progressbar_vomit_target_{0}_{1}", CardIndex, picture.ItemId),
                     FindLootVomitType(room->ItemTrailFlyLootVomitType));
    flight->ClaimedSound = room->ItemHitProgressBarSound;
    _actionRegistry->TriggerAction("loot_vomit", flight);
    PlaySound(room->ItemFlyToProgressBarSound);
}

void SingleZidorCard::OnFlyToBox(const SingleRoomCardProgressFlyAnimParam& picture) {
    if (picture.CardIndex != CardIndex || !picture.OriginPos) return;
    const auto flight = CreateFlight(picture, "zidor_doobers_target", LootVomitType::ResourceSingleItem);
    _actionRegistry->TriggerAction("loot_vomit", flight);
    _actionRegistry->TryTriggerAction("play_daub_reward_animation", flight);
}

void SingleZidorCard::OnCountStarted(const SingleRoomCardProgressUpdateAmountParam& counter) {
    if (counter.CardIndex != CardIndex) return;
    _pendingCounters.push_back(counter);
    if (const auto room = RoomData()) PlaySound(room->RevealItemSound);
}

// Called twice for some pictures: when the picture arrives, and when its counter's animation has ended.
void SingleZidorCard::OnCountFinished(const SingleRoomCardProgressUpdateAmountParam& counter) {
    if (counter.CardIndex != CardIndex) return;
    const auto found =
        std::ranges::find(_pendingCounters, counter.ImageIndex, &SingleRoomCardProgressUpdateAmountParam::ImageIndex);
    if (found != _pendingCounters.end()) _pendingCounters.erase(found);
    if (_pendingCounters.empty()) StartRoutine(CheckToLockCard());
}

void SingleZidorCard::OnRevealed(const ActionParams& params) {
    if (IsForThisCard(params)) _revealed[params.at(1).As<int32_t>()] = params.at(2).As<Ref<SingleImageModel>>();
}

void SingleZidorCard::OnPlayReveal(const ActionParams& params) {
    const auto found = IsForThisCard(params) ? _revealed.find(params.at(1).As<int32_t>()) : _revealed.end();
    if (found == _revealed.end()) return;
    const Ref<SingleImageModel> image = found->second;
    _revealed.erase(found);
    image->IsRevealedFull->Set(true);
}

void SingleZidorCard::OnUpdateMiniCard(const ActionParams& params) {
    if (IsForThisCard(params) && !_card->IsLocked())
        _card->UpdateMiniCardForSingleRoom(params.at(1).As<int32_t>(), params.at(2).As<bool>());
}

void SingleZidorCard::OnCharmStartsToFly(const std::string& actionName, const Value& cardIndex) {
    static const std::unordered_map<std::string, std::string> cItems = {
        {"royal_charm_diamond_start_fly", "square_diamond"},
        {"royal_charm_spade_start_fly", "square_spade"},
        {"royal_charm_oval_start_fly", "square_oval"}};
    if (cardIndex.As<int32_t>() != CardIndex) return;
    for (SingleRoomRequiredItem* counter : _progressBarGrid->GetAllBelow<SingleRoomRequiredItem>())
        if (counter->DataContext() && counter->DataContext()->ItemIdModel->Value() == cItems.at(actionName))
            counter->PlayRoyalCharmStartFlyAnimation();
}

void SingleZidorCard::OnZidor(const Vintrel::Sim::ZidorSim::LocalPlayerCalledZidorEvent& call) {
    const auto room = call.CardIndex == CardIndex ? RoomData() : nullptr;
    if (room && room->TimeDelayRunZidorVFX != TimeSpan::Zero) StartRoutine(LockAfter(room->TimeDelayRunZidorVFX));
}

Routine SingleZidorCard::LockAfter(TimeSpan delay) {
    co_await delay;
    co_await CheckToLockCard();
}

Routine SingleZidorCard::CheckToLockCard() {
    if (_hasPlayedZidor) co_return;
    const TimeSpan latest = GetWorld().GameTime.Elapsed() + cLongestJackpot;
    while (IsCelebratingJackpot() && GetWorld().GameTime.Elapsed() < latest) co_await NextFrame();
    if (IsCelebratingJackpot())
        QzLogger::LogError("SingleZidorCard", "CheckToLockCard :: _jackpotCelebrationQueued {0} has exception {1}",
                           true, "It takes too long.");
    if (!_hasPlayedZidor && _card->IsLocked()) LockCard();
}

void SingleZidorCard::LockCard() {
    _actionRegistry->TriggerAction("single_room_force_set_progress_bar", CardIndex);
    _hasPlayedZidor = true;
    const auto look = _card->CardData->Proto()->SingleZidorCardData.Proto();
    if (const auto model = look ? _zidorRoomPresentation->GetTemplate(look->ZidorTemplate) : nullptr) {
        // The copy starts immediately, so the card's index must already be set in the template.
        if (auto* controller = model->GetBelow<SingleRoomZidorVfxController>()) controller->CardIndex = CardIndex;
        model->Instantiate(_singleLayoutParent.Get());
    }
    _card->AvailableZidor->Set(false);
    for (const Ref<ModelBase>& space : _card->Spaces->Items())
        space.Cast<CardSpaceModel>()->IsShowingDaubHint->Set(false);
}

} // namespace Brackwen::Client
