#include "endtoend/town/TownGame.h"

#include "content/compiler/ContentTypes.h"
#include "expressions/ExpressionTypes.h"
#include "game/downloads/DCCTypes.h"
#include "runtime/types/Types.h"
#include "simulation/DeferredSimTypes.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace EndToEnd {

using Serialization::TypeHandler;

void RegisterTypes() {
    Express::RegisterExpressionTypes();
    RegisterDeferredSimTypes();
    RegisterContentTypes();
    DCC::Shared::RegisterDCCTypes();
    Types::Register("EndToEnd", {&TypeOf<ProtoTrade>(), &TypeOf<ProtoPrize>(), &TypeOf<ProtoNewTown>(), &TypeOf<Town>(),
                                 &TypeOf<Worker>(), &TypeOf<Purse>(), &TypeOf<Chronicle>(), &TypeOf<HireCmd>(),
                                 &TypeOf<DismissCmd>(), &TypeOf<SendOutCmd>(), &TypeOf<DrawPrizeCmd>(),
                                 &TypeOf<TreatCmd>(), &TypeOf<UsePatchCmd>()});
}

namespace {

// Loads a stored town with the clock and the content of this process.
class TownArchiver final : public DefaultArchiver<Town> {
public:
    TownArchiver(const IClock& clock, Ref<IProtoResolver> content) : _clock(clock), _content(std::move(content)) {}

protected:
    Ref<TypeHandler::Cache> CreateNewCache() const override {
        auto cache = DefaultArchiver::CreateNewCache();
        TryRegisterLoad(*cache, _content);
        cache->GetHandler(TypeOf<Town>()).hooks.create =
            [&clock = _clock, content = _content](const Type&) -> Ref<Object> { return New<Town>(clock, content); };
        return cache;
    }

private:
    const IClock& _clock;
    const Ref<IProtoResolver> _content;
};

Ref<LazyPersistencyStore> NewStore(const IClock& clock, const Ref<IProtoResolver>& content) {
    auto archivers = New<ArchiverRegistry>();
    archivers->Register<Town>(New<TownArchiver>(clock, content));
    archivers->Register<Chronicle>(New<DefaultArchiver<Chronicle>>());
    auto store = New<LazyPersistencyStore>(archivers);
    store->RegisterUniqueTypeID(TypeOf<Town>(), Town::cID.PersistenceID());
    store->RegisterUniqueTypeID(TypeOf<Chronicle>(), PersistenceID("chronicle"));
    return store;
}

} // namespace

TownGame::TownGame(const IClock& clock, Ref<IProtoResolver> content)
    : content(std::move(content)), store(NewStore(clock, this->content)),
      messages(TypeHandler::Cache::Global()->CreateCache()), _clock(clock) {
    TryRegisterLoad(*messages, this->content);
    RegisterTownHandlers(_handlers, store);
}

void TownGame::SettleNewTown(int64_t seed) {
    const auto town = New<Town>(_clock, content);
    town->Settle(seed);
    store->Save<Town>(town);
    store->Save<Chronicle>(New<Chronicle>());
}

Ref<ISimCommandHandler> TownGame::HandlerOf(const ISimCommand& command) const {
    return _handlers.TryGetHandlerAs<ISimCommandHandler>(command);
}

} // namespace EndToEnd
