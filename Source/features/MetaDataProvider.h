#pragma once
// The base of providers that work with the player's game.
//
//     class GiftDataProvider final : public MetaDataProvider {
//     public:
//         static void Describe(DescriptionOf<GiftDataProvider>& type);
//         void Initialize(const Ref<IIntent>&) override { Chips->Set(Services().AmountOf(Resources::Chips)); }
//         Own<IntModel> Chips;
//     };
//     QZ_SCREEN_DATA(GiftDataProvider, MetaDataProvider, Chips)                               // in the .cpp file
#include "features/MetaServices.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class MetaDataProvider : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<MetaDataProvider>& type);

protected:
    const MetaServices& Services() const; // resolved at the first call, and kept

    WeakRef<Container> _container;

private:
    mutable std::optional<MetaServices> _services;
};

} // namespace Brackwen::Client
