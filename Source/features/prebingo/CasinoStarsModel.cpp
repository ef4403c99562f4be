#include "features/prebingo/CasinoStarsModel.h"

#include "game/EventDomains.h"
#include "game/adventures/AdventureEvents.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(StarModel, NamedModelCollection, Unlocked)
QZ_SCREEN_DATA(CasinoStarsModel, NamedModelCollection, Stars, IsMaxStars)

void CasinoStarsModel::SetCasino(const Ref<Sim::Adventures::AdventurePoint>& adventurePoint) {
    _subscriber.UnsubscribeAll();
    _adventurePoint = adventurePoint;
    UpdateStars();
    if (_adventurePoint)
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                    {this, [](CasinoStarsModel& self, const AdventurePointStarsUpdatedEvent& updated) {
                                         if (updated.Point == self._adventurePoint) self.UpdateStars();
                                     }});
}

void CasinoStarsModel::UpdateStars() {
    const int32_t stars = _adventurePoint ? _adventurePoint->Stars : 0;
    const int32_t max = _adventurePoint ? _adventurePoint->Proto()->MaxStars() : 0;
    ArrayModel::Elements models;
    for (int32_t i = 1; i <= max; ++i) models.push_back(New<StarModel>(stars >= i));
    Stars->Clear();
    Stars->AddRange(models);
    IsMaxStars->Set(_adventurePoint && stars >= max);
}

void CasinoStarsModel::OnRemove() {
    NamedModelCollection::OnRemove();
    _subscriber.UnsubscribeAll();
}

} // namespace Brackwen::Client
