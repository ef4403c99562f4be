#include "simulation/persistency/CachedPersistencyItem.h"
#include "simulation/persistency/Documents.h"
#include "simulation/persistency/ISimulationRepository.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using enum PersistentLoadOp;

namespace {

class Diary : public Object, public IPersistencyIdentifiable {
public:
    const DeferredSim::PersistenceID& PersistenceID() const override { return cNotes; }
    static void Describe(DescriptionOf<Diary>& type) { type.Mark(Serialization::SerializedType()); }
};

Ref<LazyPersistencyStore> StoreAndLoad(const Ref<LazyPersistencyStore>& store) {
    auto loaded = NewStore();
    loaded->SetPersistencyData(store->RetrievePersistencyData(), false);
    return loaded;
}

class Watcher : public Object {
public:
    void OnInvalidated() { ++count; }
    int32_t count = 0;
};

} // namespace

TEST(PersistencyRef, EqualityComparesOnlyStoredIDs) {
    auto sim = New<FrameSim>();
    const Ref<Thing> a = sim->Add("a"), b = sim->Add("b");
    using Link = PersistencyRef<Thing>;
    EXPECT_EQ(Link(cSim, a), Link(cSim, b));
    EXPECT_EQ(Link(cSim, a).GetHashCode(), Link(cSim, b).GetHashCode());
    EXPECT_NE(Link(cSim, a), Link(cBoard, a));
    EXPECT_EQ(Link(cSim, nullptr), Link());
    EXPECT_FALSE(Link().GetTarget(Writable));
    EXPECT_EQ(PersistencyRef<Diary>(New<Diary>()).PID(), cNotes);
    EXPECT_THROW(Link(Ref<Thing>(a)), InvalidCastException);

    auto store = NewStore();
    store->Save<FrameSim>(sim);
    store->Save<Board>(cBoard, NewBoard("", sim));
    const auto links = StoreAndLoad(store)->Load<Board>(cBoard)->links;
    EXPECT_NE(links[0], links[1]);
    EXPECT_LT(links[0], links[1]);
    TakeLog();
}

TEST(PersistencyRef, TargetIsNullUntilItsDocumentExists) {
    auto store = NewStore();
    auto sim = New<FrameSim>();
    sim->Add("a");
    store->Save<FrameSim>(sim);
    store->Save<Board>(cBoard, NewBoard("", sim));
    store = StoreAndLoad(store);
    store->Drop(cSim);

    store = StoreAndLoad(store);
    auto board = store->Load<Board>(cBoard);
    EXPECT_FALSE(board->sim.GetTarget(Writable));
    EXPECT_EQ(NamesOfLinkedThings(*board), "-");
    store->Save<FrameSim>(sim);
    EXPECT_EQ(board->sim.GetTarget(Writable), sim);
    EXPECT_EQ(NamesOfLinkedThings(*board), "-");

    // References to a document that doesn't exist are lost when they are stored. References to an object in a document
    // that the store hasn't read yet can't be stored.
    board->sim = PersistencyRef<FrameSim>(PersistenceID("later"), sim);
    store = StoreAndLoad(store);
    EXPECT_EQ(store->Load<Board>(cBoard)->sim, PersistencyRef<FrameSim>());
    store->Load<Board>(cBoard)->sim = PersistencyRef<FrameSim>(cSim, sim);
    EXPECT_THROW(store->RetrievePersistencyData(), InvalidOperationException);
    store->Load<Board>(cBoard)->sim = {};
    EXPECT_EQ(StoreAndLoad(store)->Keys().size(), 2);
    TakeLog();
}

TEST(CachedPersistencyItem, ReturnsTheStoredDocumentUntilItIsRemoved) {
    auto store = NewStore();
    store->Save<Board>(cBoard, New<Board>());
    store = StoreAndLoad(store);
    auto watcher = New<Watcher>();
    auto item = New<CachedPersistencyItem<Board>>(store, cBoard);
    item->OnCacheInvalidated().Add({watcher, &Watcher::OnInvalidated});

    item->Load(ReadOnly)->title = "lost";
    EXPECT_TRUE(item->IsLoadedAtLevel(ReadOnly));
    EXPECT_FALSE(item->IsLoadedAtLevel(Writable));
    EXPECT_EQ(StoreAndLoad(store)->Load<Board>(cBoard)->title, "");
    item->Value()->title = "kept";
    EXPECT_TRUE(item->IsLoadedAtLevel(ReadOnly));
    EXPECT_EQ(StoreAndLoad(store)->Load<Board>(cBoard)->title, "kept");

    store->Drop(cBoard);
    EXPECT_EQ(watcher->count, 1);
    Ref<Board> board = New<Board>();
    EXPECT_FALSE(item->TryLoad(board));
    EXPECT_FALSE(board);
    try {
        item->Value();
        FAIL();
    } catch (const CacheLoadFailedException& failure) {
        EXPECT_EQ(failure.Message(), "Failed to load '" + cBoard.ToString() + "' of type 'Board'");
    }
    item->Save(New<Board>(), PersistenceFlags::SessionData);
    EXPECT_EQ(item->Value(), store->Load<Board>(cBoard));
    store->EjectPersistencyRecord();
    EXPECT_EQ(watcher->count, 2);

    auto made = New<CachedPersistencyItem<Board>>(store, cBoard, ReadOnly, [] { return New<Board>(); });
    EXPECT_EQ(made->Value(), store->Load<Board>(cBoard));
    EXPECT_EQ(item->Value(), made->Value());
}

TEST(SimulationRepository, FindsStoredSimulations) {
    auto store = NewStore();
    PersistencyStoreBackedSimRepository repository(store);
    Ref<Simulation> found;
    EXPECT_FALSE(repository.TryGetSim(SimID("frame_sim"), found));
    EXPECT_THROW(repository.Get(SimID("frame_sim")), KeyNotFoundException);
    auto sim = New<FrameSim>();
    store->Save<FrameSim>(sim);
    EXPECT_TRUE(repository.TryGetSim(sim->ID(), found));
    EXPECT_EQ(found, sim);
    EXPECT_EQ(repository.Get(sim->ID()), sim);
}
