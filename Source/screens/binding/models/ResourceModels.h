#pragma once
// Models of costs and of content resources.
//
//     auto price = New<CostModel<Sim::Proto::IMinigameCostContext>>(minigame->CostPerPlay, context, resolver);
//     price->Value();                               // "<sprite=3> 12,500": an icon and an amount for each resource
//     price->Update();                              // call this when the costs may have changed
#include "content/IProtoResolver.h"
#include "game/resources/ProtoCosts.h"
#include "game/resources/ProtoResource.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// Base class of all CostModels, independent of the context's type.
class AnyCostModel : public StringModel {
public:
    static void Describe(DescriptionOf<AnyCostModel>& type);

protected:
    AnyCostModel(Ref<IProtoResolver> protoResolver, int32_t quantity, std::string separator)
        : _protoResolver(std::move(protoResolver)), _quantity(quantity), _separator(std::move(separator)) {}
    void Show(const std::vector<SpendableAndAmount>& costs);

    Ref<IProtoResolver> _protoResolver;
    int32_t _quantity;

private:
    std::string _separator;
};

template<class TContext> class CostModel final : public AnyCostModel {
public:
    using Costs = Ref<ProtoCosts<TContext>>;

    CostModel(Costs cost, Ref<TContext> context, Ref<IProtoResolver> protoResolver, int32_t quantity = 1,
              std::string separator = " ")
        : AnyCostModel(std::move(protoResolver), quantity, std::move(separator)), _cost(std::move(cost)),
          _context(std::move(context)) {
        Update();
    }
    static void Describe(DescriptionOf<CostModel>& type) { type.template Base<AnyCostModel>(); }

    void Update() { Show(_cost->GetCosts(_context)); }
    void Set(Costs cost, int32_t quantity) {
        _cost = std::move(cost);
        _quantity = quantity;
        Update();
    }

private:
    Costs _cost;
    Ref<TContext> _context;
};

class ProtoResourcesModel final : public PrimitiveModelOf<Ref<ProtoResource>> {
public:
    using Resource = Ref<ProtoResource>;

    explicit ProtoResourcesModel(Resource resource = {}) : PrimitiveModelOf(std::move(resource)) {}
    static void Describe(DescriptionOf<ProtoResourcesModel>& type);

    void SetUntyped(const Qz::Value& val) override; // accepts only a ProtoResource
    void SetValue(Resource protoResource);          // notifies listeners even if the resource is unchanged

    std::string AsString() const override; // the resource's path
    float AsFloat() const override { return static_cast<float>(AsInt()); }
    int32_t AsInt() const override; // the resource's id
    int64_t AsLong() const override { return AsInt(); }
    bool AsBool() const override { return static_cast<bool>(_value); }
};

} // namespace Brackwen::Client
