#include "features/city/JumbotronPanel.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/player/PortraitItems.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "runtime/text/Format.h"
#include "screens/frame/TaskExtensions.h"
#include "session/Scoreboards.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

void JumbotronEntry::Describe(DescriptionOf<JumbotronEntry>& type) {
    using Self = JumbotronEntry;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _portraitAvatar, _portraitBadge, _portraitFrame, _scoreLabel, _scoreFormat, _animator)
    type.Injects(&JumbotronEntry::_assetLoader, &JumbotronEntry::_protoResolver);
}

std::string JumbotronEntry::PictureOf(int32_t option) const {
    const auto proto = _protoResolver->GetOrDefaultByID<ProtoPortraitOption>(option);
    return proto ? proto->Image : "";
}

void JumbotronEntry::LoadInto(const Handle<Image>& image, const std::string& picture) {
    if (!image) return;
    image->Owner().SetActive(false);
    if (picture.empty()) return;
    _assetLoader->Load(TypeOf<Picture>(), picture, RefTo<Object>(this), [image](const Ref<Object>& loaded) {
        if (!image || !loaded) return;
        image->SetPicture(loaded.As<Picture>());
        image->Owner().SetActive(true);
    });
}

void JumbotronEntry::Fill(const ScoreboardEntry& player, const std::string& ownPortrait) {
    if (_scoreLabel) _scoreLabel->_text = Format(DeviceCulture(), _scoreFormat, player.Score);
    // Only the portraits of real players are URLs. For a computer player, `ownPortrait` is the name of an image that
    // isn't shipped with the game.
    LoadInto(_portraitAvatar, ownPortrait.starts_with("http") ? ownPortrait : PictureOf(player.PortraitKey));
    LoadInto(_portraitBadge, PictureOf(player.BadgeKey));
    LoadInto(_portraitFrame, PictureOf(player.FrameKey));
}

void JumbotronPanel::Describe(DescriptionOf<JumbotronPanel>& type) {
    using Self = JumbotronPanel;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _entryTemplate, _entryParent, _entryTopCount, _entrySwapInterval)
    type.Injects(&JumbotronPanel::_scoreboards, &JumbotronPanel::_players, &JumbotronPanel::_player);
}

void JumbotronPanel::Show(const Ref<Sim::Adventures::AdventurePoint>& casino) {
    Clear();
    const auto& rooms = casino->Proto()->ProtoRooms;
    if (rooms.empty()) return;
    DeferredClient::ForgetTask(LoadPlayers(this, rooms.front().Proto()->GetYesterdayScoreboardName(*_player->Sim())));
}

void JumbotronPanel::Clear() {
    ++_request;
    StopRoutine(std::exchange(_showInTurn, {}));
    for (const Handle<SceneObject>& entry : std::exchange(_entries, {}))
        if (entry) GetWorld().Destroy(*entry);
    if (_entryParent) _entryParent->SetActive(false);
}

Task<> JumbotronPanel::LoadPlayers(Handle<JumbotronPanel> panel, std::string scoreboard) {
    const uint32_t request = panel->_request;
    const auto isWanted = [&] { return panel && panel->_request == request; };
    const auto players = panel->_players;
    const auto scoreboards = panel->_scoreboards;
    const int32_t count = panel->_entryTopCount;
    auto best = co_await scoreboards->GetIndividualScoreboard({.ScoreboardName = scoreboard, .Count = count});
    // A cached scoreboard may be longer, and end with the player.
    if (count >= 0 && std::ssize(best) > count) best.resize(static_cast<size_t>(count));
    for (const ScoreboardEntry& player : best) {
        if (!isWanted()) co_return;
        const auto profile = co_await players->FindProfile(player.Qzid, true);
        if (isWanted()) panel->AddEntry(player, profile ? profile->FacebookPortraitUrl : "");
    }
}

static void SetShowing(SceneObject& entry, bool isShowing) {
    const auto* animated = entry.Get<JumbotronEntry>();
    if (animated && animated->_animator)
        animated->_animator->SetBool("IsShowing", isShowing);
    else
        entry.SetActive(isShowing);
}

void JumbotronPanel::AddEntry(const ScoreboardEntry& player, const std::string& ownPortrait) {
    if (!_entryTemplate || !_entryParent) return;
    _entryParent->SetActive(true);
    const Ref<SceneObject> entry = _entryTemplate->Instantiate(_entryParent.Get());
    if (auto* shown = entry->Get<JumbotronEntry>()) shown->Fill(player, ownPortrait);
    SetShowing(*entry, _entries.empty());
    _entries.emplace_back(entry.Get());
    if (_entries.size() == 2) _showInTurn = StartRoutine(ShowInTurn());
}

Routine JumbotronPanel::ShowInTurn() {
    for (size_t shown = 0;; shown = (shown + 1) % _entries.size()) {
        for (size_t i = 0; i < _entries.size(); ++i)
            if (_entries[i]) SetShowing(*_entries[i], i == shown);
        co_await TimeSpan::FromSeconds(_entrySwapInterval);
    }
}

} // namespace Brackwen::Client
