// Implements the layout of a round's cards on pages that are side by side.
#include "core/logging/QzLogger.h"
#include "features/room/scene/ZidorRoomScene.h"
#include "screens/ui/scene/SceneComponents.h"

namespace Brackwen::Client {

static constexpr const char* cChannel = "ZidorRoomScene";

void ZidorRoomScene::SetupCards(int32_t cardCount, int32_t cardsPerPage) {
    if (_layout == Layout::Done)
        QzLogger::LogNormal(cChannel,
                            "{0} :: SetupCards :: cardCount {1} :: cardsPerPage {2} will be ignored because cards are "
                            "already setup",
                            cChannel, cardCount, cardsPerPage);
    if (_layout != Layout::None) return;
    const auto sim = _zidorSimProvider->Sim();
    if (!sim) return;
    _layout = Layout::Loading;
    _firstBall = true;
    ClearCards();
    SetCardPage(0, true);
    const auto elements = sim->RoomSim()->Proto()->ZidorRoomElements;
    _assetLoader->Load(TypeOf<SceneObject>(), elements ? elements->ZidorCardTemplate : "", RefTo(this),
                       [this, round = _round, cardCount, cardsPerPage](const Ref<Object>& model) {
                           if (round != _round) return;
                           BuildPages(model.As<SceneObject>(), cardCount, cardsPerPage);
                           _layout = Layout::Done;
                           ShowRoundIfReady();
                       });
}

// Returns the first group with `cardsPerPage` or `cardCount` places. If no group matches, returns the first group and
// sets `cardsPerPage` to its number of places.
const SceneObject* ZidorRoomScene::ChooseGroup(int32_t cardCount, int32_t& cardsPerPage) const {
    const auto places = [](const Ref<SceneObject>& group) { return group->Get<ZidorCardRootGroup>()->CardsPerPage(); };
    for (const Ref<SceneObject>& group : _zidorCardRootGroups)
        if (places(group) == cardsPerPage || places(group) == cardCount) return group.Get();
    if (_zidorCardRootGroups.empty()) {
        QzLogger::LogError(cChannel, "No card root groups defined in Zidor room scene!");
        return nullptr;
    }
    const Ref<SceneObject>& first = _zidorCardRootGroups.front();
    QzLogger::LogWarning(cChannel, "No {0}-card root group, using {1}-card group instead.", cardsPerPage,
                         places(first));
    cardsPerPage = places(first);
    return first.Get();
}

void ZidorRoomScene::BuildPages(const Ref<SceneObject>& cardModel, int32_t cardCount, int32_t cardsPerPage) {
    const SceneObject* group = ChooseGroup(cardCount, cardsPerPage);
    if (!group || cardsPerPage < 1) return;
    if (!cardModel) return QzLogger::LogError(cChannel, "The room has no template for its cards.");
    if (auto* fit = _mainCam ? _mainCam->Owner().Get<CameraFit>() : nullptr)
        fit->_size.x = group->Get<ZidorCardRootGroup>()->_width;
    for (int32_t first = 0; first < cardCount; first += cardsPerPage) {
        const Ref<SceneObject> page = group->Instantiate(_zidorCardPageParent.Get());
        const Vec3 place = _cardPageOffset * static_cast<float>(first / cardsPerPage);
        page->Place.position = {place.x, place.y};
        page->Place.depth = place.z;
        page->SetActive(_roundHasStarted); // hidden until the round starts
        for (int32_t index = first; index < std::min(first + cardsPerPage, cardCount); ++index)
            BuildCard(cardModel, *page->Get<ZidorCardRootGroup>(), index);
        _pages.emplace_back(page.Get());
    }
}

void ZidorRoomScene::BuildCard(const Ref<SceneObject>& model, const ZidorCardRootGroup& page, int32_t index) {
    SceneObject* place = page.GetRootForCard(index);
    if (!place)
        return QzLogger::LogWarning(cChannel, "No card group root for card index {0}! ({1}-card group)", index,
                                    page.CardsPerPage());
    const Ref<SceneObject> object = model->Instantiate(place);
    auto* card = object->Get<ZidorCard>();
    if (!card) throw InvalidOperationException(model->Name + " isn't a card: it has no ZidorCard.");
    card->SetupCamera(_mainCam.Get());
    card->CardIndex = index;
    _zidorCards.emplace_back(card);
    auto* container = object->Get<RelativeBindingContainer>();
    if (!container)
        return QzLogger::LogWarning(cChannel,
                                    "Zidor card prefab {0} does not have a RelativeBindingContainer, bindings will "
                                    "not be functional.",
                                    object->Name);
    std::vector<DataKeySegment> segments = _zidorCardsArrayKey.Segments;
    segments.push_back({.IsInArray = true, .InitialIndex = index});
    container->SetRelativeKeyPrefix(DataKeyRoot(segments));
}

void ZidorRoomScene::SetCardPage(int32_t page, bool instant) {
    SceneObject& pages = *_zidorCardPageParent;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(pages);
    const Vec3 to = _cardPageOffset * static_cast<float>(-page);
    if (instant) {
        pages.Place.position = {to.x, to.y};
        pages.Place.depth = to.z;
        return;
    }
    constexpr float cSeconds = 0.16f;
    tweens.Start(Toward(pages, &Placement::position, {to.x, to.y}, cSeconds));
    tweens.Start(Toward(pages, &Placement::depth, to.z, cSeconds));
}

void ZidorRoomScene::OnSetCardPage(const std::string&, const Value& param) {
    if (param.Is<int32_t>()) SetCardPage(param.As<int32_t>(), false);
}

void ZidorRoomScene::ClearCards() {
    for (const auto& page : _pages)
        if (page) GetWorld().Destroy(*page);
    _pages.clear();
    _zidorCards.clear();
}

} // namespace Brackwen::Client
