#pragma once
// The base class of data providers that use MetaServices.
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
    const MetaServices& Services() const; // resolved on the first call, then cached

    WeakRef<Container> _container;

private:
    mutable std::optional<MetaServices> _services;
};

} // namespace Brackwen::Client
