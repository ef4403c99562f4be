#pragma once
// The stars of a casino, including the ones that are still locked. The model updates itself.
//
//     CasinoStarsModel->SetCasino(point);
#include "core/events/Subscriber.h"
#include "game/adventures/AdventurePoint.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class StarModel final : public NamedModelCollection {
public:
    explicit StarModel(bool unlocked) : Unlocked(unlocked) {}
    static void Describe(DescriptionOf<StarModel>& type);

    Own<BoolModel> Unlocked;
};

class CasinoStarsModel final : public NamedModelCollection {
public:
    explicit CasinoStarsModel(const Ref<Sim::Adventures::AdventurePoint>& adventurePoint = {}) {
        SetCasino(adventurePoint);
    }
    static void Describe(DescriptionOf<CasinoStarsModel>& type);

    void SetCasino(const Ref<Sim::Adventures::AdventurePoint>& adventurePoint); // null clears the stars
    void OnRemove() override;

    Own<ArrayModel> Stars;
    Own<BoolModel> IsMaxStars;

private:
    void UpdateStars();

    Ref<Sim::Adventures::AdventurePoint> _adventurePoint;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
