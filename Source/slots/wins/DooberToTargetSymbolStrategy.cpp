#include "slots/wins/DooberToTargetSymbolStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(DooberToTargetSymbolStrategy, AViewStrategy,
            (ReelSet, SymbolNameToDoober, DooberChildName, TargetObj, StartDelay, Duration), (Play),
            "ObjectGettorStrategy")

std::vector<Handle<SceneObject>> DooberToTargetSymbolStrategy::FindDoobers() const {
    std::vector<Handle<SceneObject>> doobers;
    for (const auto& reel : ReelSet->SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies) {
            if (symbol->RowIndex < 0 || symbol->CurrentSymbolName != SymbolNameToDoober) continue;
            const auto* look = symbol->SymbolDictionary.Find(SymbolNameToDoober);
            SceneObject* doober = look && *look ? (*look)->Find(DooberChildName) : nullptr;
            if (!TargetObj)
                QzLogger::LogError("Slots", "Null Target");
            else if (!doober)
                QzLogger::LogError("Slots", "Symbol [{0}] does not containg a doober object.", SymbolNameToDoober);
            else
                doobers.emplace_back(doober);
        }
    return doobers;
}

Routine DooberToTargetSymbolStrategy::Play() {
    const auto doobers = FindDoobers();
    for (const auto& doober : doobers) {
        if (doober) {
            _flights.push_back({doober, doober->Parent()});
            doober->SetActive(true);
        }
        co_await TimeSpan::FromSeconds(StartDelay);
        if (!doober || !TargetObj) continue;
        doober->SetParent(Game().View.Get(), SIZE_MAX, Keep::WorldPlace); // the reels' mask would otherwise hide it
        Tween flight{.target = doober.Get(), .seconds = Duration, .ease = Ease::Linear};
        flight.step = [doober, from = doober->WorldPosition(), to = TargetObj->WorldPosition()](float t) {
            doober->SetWorldPosition(Lerp(from, to, t));
        };
        GetWorld().Animations.Start(std::move(flight));
    }
    if (doobers.empty()) co_return;
    co_await TimeSpan::FromSeconds(Duration);
    ReturnDoobers();
}

void DooberToTargetSymbolStrategy::ReturnDoobers() {
    for (const auto& [flying, home] : std::exchange(_flights, {})) {
        if (!flying) continue;
        SceneObject& doober = *flying;
        GetWorld().Animations.Stop(doober);
        if (!home) {
            GetWorld().Destroy(doober);
            continue;
        }
        doober.SetActive(false);
        doober.SetParent(home.Get(), SIZE_MAX, Keep::WorldPlace);
        SetLocalPosition(doober, {});
    }
}

} // namespace ZodaDerira2::Strategies
