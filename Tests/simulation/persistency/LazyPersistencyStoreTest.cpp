// Storing and loading must never change the player's documents, no matter which of them are read in between.
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "serialization/SerializationUtil.h"
#include "simulation/persistency/Documents.h"
#include "simulation/persistency/StateDifference.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using Core::QzLogger;
using Serialization::SerializationUtil::DeserializeFromBase64;
using Serialization::SerializationUtil::SerializeToBase64;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Notes = Dictionary<std::string, Value>;
using enum PersistentLoadOp;

class LazyPersistencyStoreTest : public testing::Test {
protected:
    LazyPersistencyStoreTest() {
        for (const char* name : {"a", "b", "c"}) sim->ScheduleTimer(SimTime::FromFrame(3), sim->Add(name));
        sim->SetRandom(New<LCGRandomAdapter>(New<Core::LCGRandom>(12345)));
        store->Save<Board>(cBoard, NewBoard("first", sim));
        store->Save<FrameSim>(sim);
        store->Save<Value>(cNotes, Value(Notes{{"mood", "fine"}, {"coins", 5}}), PersistenceFlags::SessionData);
        state = store->RetrievePersistencyData();
    }
    ~LazyPersistencyStoreTest() override {
        Board::sOnLoaded = {};
        QzLogger::DefaultLogger = {};
        TakeLog();
    }
    Ref<LazyPersistencyStore> LoadState(bool directLoad = false) {
        auto loaded = NewStore();
        loaded->SetPersistencyData(state, directLoad);
        return loaded;
    }

    Ref<FrameSim> sim = New<FrameSim>();
    Ref<LazyPersistencyStore> store = NewStore();
    std::string state;
};

// Logs each removed document, and whether it was dropped or ejected.
class Listener : public Object {
public:
    void OnRemoved(const PersistenceID& id, PersistenceRemovalType type) {
        removals += id.Name() + (type == PersistenceRemovalType::Dropped ? " dropped;" : " ejected;");
    }
    std::string removals;
};

} // namespace

TEST_F(LazyPersistencyStoreTest, StoresTheSameBytesForAllLoadOps) {
    for (const PersistentLoadOp loadOp : {ReadOnly, Writable, DirectLoad, DirectLoad | ReadOnly,
                                          DiscardSaveData | DirectLoad, DiscardSaveData | ReadOnly}) {
        auto loaded = LoadState(Has(loadOp, DirectLoad));
        auto board = loaded->Load<Board>(cBoard, loadOp);
        EXPECT_EQ(NamesOfLinkedThings(*board, loadOp), "a, b, c");
        EXPECT_EQ(board->sim.GetTarget(loadOp), loaded->Load<FrameSim>(loadOp));
        EXPECT_EQ(loaded->Load<Value>(cNotes, loadOp).As<Notes>().At("coins"), Value(5));
        EXPECT_EQ(loaded->Load<FrameSim>()->GetStateHash(), sim->GetStateHash());
        EXPECT_EQ(loaded->RetrievePersistencyData(), state) << static_cast<int32_t>(loadOp);
        EXPECT_EQ(loaded->RetrievePersistencyData(), state);
    }
}

TEST_F(LazyPersistencyStoreTest, DeserializesOnlyRequestedDocuments) {
    Board::sOnLoaded = [] { FAIL(); };
    auto loaded = LoadState();
    loaded->Load<FrameSim>()->things[0]->name = "changed";
    const std::string next = loaded->RetrievePersistencyData();
    EXPECT_NE(next, state);

    Board::sOnLoaded = {};
    loaded->SetPersistencyData(next, false);
    EXPECT_EQ(NamesOfLinkedThings(*loaded->Load<Board>(cBoard)), "changed, b, c");
    loaded->Load<FrameSim>(ReadOnly)->things[0]->name = "a";
    EXPECT_EQ(loaded->RetrievePersistencyData(), next);
}

TEST_F(LazyPersistencyStoreTest, KeepsTheBytesOfUnreadableDocuments) {
    auto log = New<Utils::BufferedChannelLogger>();
    QzLogger::DefaultLogger = log;
    auto loaded = LoadState();
    Board::sOnLoaded = [] { throw FormatException("torn"); };
    EXPECT_THROW(loaded->Load<Board>(cBoard), FormatException);
    EXPECT_THAT(log->GetFullLogText(1000), HasSubstr("Loading exception for '" + cBoard.ToString() + "':\ntorn"));
    Ref<Board> board = New<Board>();
    EXPECT_FALSE(loaded->TryLoad<Board>(cBoard, SupressLoadException, board));
    EXPECT_FALSE(board);
    EXPECT_THROW(loaded->TryLoad<Board>(cBoard, board), FormatException);

    // A document that loads itself while it is being deserialized is unreadable, too.
    Board::sOnLoaded = [&] { loaded->Load<Board>(cBoard); };
    EXPECT_THROW(loaded->Load<Board>(cBoard), InvalidOperationException);

    loaded->Load<FrameSim>();
    EXPECT_EQ(loaded->RetrievePersistencyData(), state);
    Board::sOnLoaded = {};
    EXPECT_EQ(loaded->Load<Board>(cBoard)->title, "first");
}

TEST_F(LazyPersistencyStoreTest, RejectsDamagedStates) {
    auto listener = New<Listener>();
    store->OnRemoved(cBoard).Add({listener, &Listener::OnRemoved});
    auto list = DeserializeFromBase64<std::vector<Ref<LazyRootObject>>>(state, false);
    list.push_back(DeserializeFromBase64<std::vector<Ref<LazyRootObject>>>(state, false)[0]);
    for (const std::string& damaged : {std::string(), std::string("?"), state.substr(0, state.size() / 2 & ~3),
                                       SerializeToBase64(5), SerializeToBase64(list)}) {
        EXPECT_THROW(store->SetPersistencyData(damaged, false), Exception) << damaged.size();
        EXPECT_EQ(store->CleanGameState(damaged), damaged);
    }
    EXPECT_EQ(store->Load<FrameSim>(), sim);
    EXPECT_EQ(listener->removals, "");

    Board::sOnLoaded = [] { throw FormatException("torn"); };
    EXPECT_THROW(store->SetPersistencyDataAndCleanupRefs(state, false), FormatException);
    EXPECT_THAT(store->Keys(), ElementsAre());
    EXPECT_EQ(listener->removals, "board ejected;board ejected;");
}

// The client keeps its documents in memory. The server reloads the state for every step, and reads only the documents
// that the step needs.
TEST_F(LazyPersistencyStoreTest, ClientInMemoryAndReloadedServerStoreTheSameBytes) {
    const std::function<void(LazyPersistencyStore&)> steps[] = {
        [](LazyPersistencyStore& documents) { documents.Drop(cNotes); },
        [](LazyPersistencyStore& documents) { documents.Load<FrameSim>()->Add("d"); },
        [](LazyPersistencyStore& documents) {
            documents.Save<Board>(PersistenceID("second"), NewBoard("2", documents.Load<FrameSim>()));
        },
        [](LazyPersistencyStore& documents) {
            auto sim = documents.Load<FrameSim>();
            sim->RemoveAllTimers();
            sim->RemoveFromSim(sim->things[1]);
            sim->things.erase(sim->things.begin() + 1);
        },
        [](LazyPersistencyStore& documents) { documents.Save<Value>(cNotes, Value("back")); },
        [](LazyPersistencyStore& documents) { documents.Drop(cBoard); },
        [](LazyPersistencyStore& documents) { documents.Load<FrameSim>()->Add("e"); },
        [](LazyPersistencyStore& documents) {
            documents.Save<Board>(PersistenceID("third"), NewBoard("3", documents.Load<FrameSim>(ReadOnly)));
        },
        [](LazyPersistencyStore& documents) { documents.Load<Board>(PersistenceID("second"))->title = "two"; },
        [held = Ref<Thing>()](LazyPersistencyStore& documents) mutable {
            // Only the client keeps the removed object alive.
            auto sim = documents.Load<FrameSim>();
            const Ref<Thing> leaving = sim->Add("f");
            documents.Save<Board>(PersistenceID("fourth"), NewBoard("4", sim));
            sim->RemoveFromSim(leaving);
            sim->things.pop_back();
            if (!held) held = leaving;
        },
    };
    auto server = LoadState();
    for (const auto& step : steps) {
        step(*store);
        step(*server);
        const std::string stored = server->RetrievePersistencyData();
        ASSERT_EQ(store->RetrievePersistencyData(), stored) << &step - steps;
        server->SetPersistencyData(stored, false);
        ASSERT_EQ(store->Keys(), server->Keys());
    }
    EXPECT_EQ(NamesOfLinkedThings(*server->Load<Board>(PersistenceID("second"))), "a, -, c, d");
    EXPECT_EQ(NamesOfLinkedThings(*server->Load<Board>(PersistenceID("third"))), "a, c, d, e");
}

TEST_F(LazyPersistencyStoreTest, CleanupRemovesUnusedReferences) {
    const auto usage = [&](auto& of) { return of->GetRefUsageMetrics()[0]; };
    store->Drop(cBoard);
    store->SetPersistencyData(store->RetrievePersistencyData(), false);
    EXPECT_EQ(usage(store), (RefUsageInfo{cSim, 3, 3}));

    // The new board refers only to the last of the three objects.
    auto board = New<Board>();
    board->links.emplace_back(cSim, store->Load<FrameSim>()->things[2]);
    store->Save<Board>(cBoard, board);
    store->SetPersistencyDataAndCleanupRefs(store->RetrievePersistencyData(), false);
    store->SetPersistencyData(store->RetrievePersistencyData(), false);
    EXPECT_EQ(usage(store), (RefUsageInfo{cSim, 1, 3}));
    store->Load<Board>(cBoard)->links.emplace_back(cSim, store->Load<FrameSim>()->things[1]);
    store->SetPersistencyData(store->RetrievePersistencyData(), false);
    EXPECT_EQ(usage(store), (RefUsageInfo{cSim, 2, 3}));
    EXPECT_EQ(NamesOfLinkedThings(*store->Load<Board>(cBoard)), "c, b");

    store->Drop(cBoard);
    store->SetPersistencyDataAndCleanupRefs(store->RetrievePersistencyData(), false);
    store->RetrievePersistencyData();
    EXPECT_EQ(usage(store), (RefUsageInfo{cSim, 0, 0}));
}

// The first board refers only to the newest object. The board "old" isn't read until the end, and refers to an object
// that has been removed.
TEST_F(LazyPersistencyStoreTest, ReusesTheReferenceIDsOfRemovedObjects) {
    sim->Add("d");
    store->Save<Board>(PersistenceID("old"), NewBoard("", sim));
    auto server = NewStore();
    server->SetPersistencyData(store->RetrievePersistencyData(), false);
    for (int32_t i = 0; i < 500; ++i) {
        for (LazyPersistencyStore* documents : {store.Get(), server.Get()}) {
            const Ref<FrameSim> all = documents->Load<FrameSim>();
            all->RemoveFromSim(all->things.back());
            all->things.pop_back();
            documents->Load<Board>(cBoard)->links = {{cSim, all->Add("new")}};
        }
        const std::string stored = server->RetrievePersistencyData();
        ASSERT_EQ(store->RetrievePersistencyData(), stored) << i;
        server->SetPersistencyData(stored, false);
    }
    EXPECT_LT(server->GetRefUsageMetrics()[1].NumAllocated, 65);
    EXPECT_EQ(NamesOfLinkedThings(*server->Load<Board>(cBoard)), "new");
    EXPECT_EQ(NamesOfLinkedThings(*server->Load<Board>(PersistenceID("old"))), "a, b, c, -");
}

TEST_F(LazyPersistencyStoreTest, FiltersStatesByPersistenceFlags) {
    constexpr auto cNone = PersistenceFlags::None, cSession = PersistenceFlags::SessionData;
    constexpr auto cPrivate = cSession | PersistenceFlags::Unsynchronized;
    Board::sOnLoaded = [] { FAIL(); };
    const std::string shared = LazyPersistencyStore::FilterEncodedPersistencyData(state, cNone, cPrivate);
    EXPECT_EQ(store->RetrievePersistencyData(cNone, cPrivate), shared);
    EXPECT_EQ(store->CleanGameState(state), state);
    store->RegisterTemporaryID(cNotes);
    EXPECT_EQ(store->CleanGameState(state), shared);
    EXPECT_EQ(store->CleanGameState(shared), shared);

    EXPECT_THAT(store->GetKeysOfMatchingFlags(cSession, cNone), ElementsAre(cNotes));
    EXPECT_THAT(store->GetKeysOfMatchingFlags(cPrivate, cNone), ElementsAre());
    store->DropAll(cNone, cSession);
    EXPECT_THAT(store->Keys(), ElementsAre(cNotes));
    store->SetPersistencyData(shared, true);
    EXPECT_THAT(store->Keys(), ElementsAre(cBoard, cSim));
}

TEST_F(LazyPersistencyStoreTest, ReadsTheFormatOfOlderVersions) {
    auto list = DeserializeFromBase64<std::vector<Ref<LazyRootObject>>>(state, false);
    Dictionary<PersistenceID, Ref<LazyRootObject>> oldForm;
    for (const Ref<LazyRootObject>& root : list) oldForm.Add(root->ID().MakeChild(1), root);
    store->SetPersistencyData(SerializeToBase64(oldForm), true);
    EXPECT_THAT(store->Keys(), ElementsAre(cBoard.MakeChild(1), cSim.MakeChild(1), cNotes.MakeChild(1)));
    store->SetPersistencyData(store->RetrievePersistencyData(), false);
    EXPECT_EQ(store->Load<Board>(cBoard.MakeChild(1))->title, "first");

    // Documents whose type no longer exists are removed without leaving any data behind.
    store->SetPersistencyData(state, false);
    store->Save<RemovedRootObjectData>(PersistenceID("gone"), {});
    store->SetPersistencyData(store->RetrievePersistencyData(), false);
    EXPECT_EQ(store->RetrievePersistencyData(), state);
}

TEST_F(LazyPersistencyStoreTest, NotifiesListenersOfRemovedDocuments) {
    auto first = New<Listener>(), last = New<Listener>();
    for (const auto& listener : {first, New<Listener>(), last})
        for (const PersistenceID& id : {cNotes, cBoard}) store->OnRemoved(id).Add({listener, &Listener::OnRemoved});
    EXPECT_TRUE(store->Drop(cNotes));
    EXPECT_FALSE(store->Drop(cNotes));
    EXPECT_TRUE(store->Drop(TypeOf<FrameSim>()));
    EXPECT_FALSE(store->Drop(TypeOf<Board>()));
    store->EjectPersistencyRecord();
    EXPECT_EQ(first->removals, "notes dropped;board ejected;");
    EXPECT_EQ(last->removals, first->removals);
}

TEST_F(LazyPersistencyStoreTest, FindDifferenceNamesChangedFieldsAndDocuments) {
    const std::function<void(LazyPersistencyStore&)> changes[] = {
        [](LazyPersistencyStore&) {},
        [](LazyPersistencyStore& documents) { documents.Load<FrameSim>()->things[1]->drawn = 7; },
        [](LazyPersistencyStore& documents) { documents.Drop(cNotes); },
        [](LazyPersistencyStore& documents) { documents.Save<Board>(PersistenceID("second"), New<Board>()); },
    };
    const char* const expected[] = {"", "drawn", "only the first", "only the second"};
    for (size_t i = 0; i < std::size(changes); ++i) {
        const auto other = LoadState();
        changes[i](*other);
        const std::string difference = FindDifference(state, other->RetrievePersistencyData());
        EXPECT_THAT(difference, HasSubstr(expected[i]));
        EXPECT_EQ(difference.empty(), i == 0) << difference;
    }
}

TEST_F(LazyPersistencyStoreTest, RejectsInvalidIDsAndTypes) {
    const auto messageOf = [](const std::function<void()>& action) {
        try {
            action();
        } catch (const Exception& failure) {
            return failure.Message();
        }
        return std::string("nothing");
    };
    const PersistenceID none("none");
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] { store->Save<Board>(cBoard, New<Board>()); },
         "Persisted data already exists with id: " + cBoard.ToString()},
        {[&] { store->Load<Board>(none); }, "PersistenceID '" + none.ToString() + "' not found"},
        {[&] { store->Load<Board>(); }, "The type 'Qz.DeferredSim.Board' is not a registered unique type."},
        {[&] { store->RegisterUniqueTypeID(TypeOf<FrameSim>(), none); },
         "An item with the same key has already been added."},
    };
    for (const auto& [action, message] : cases) EXPECT_THAT(messageOf(action), HasSubstr(message));

    EXPECT_THROW(store->Load<FrameSim>(cBoard), InvalidCastException);
    Ref<FrameSim> other = sim;
    EXPECT_TRUE(store->TryLoad<FrameSim>(cBoard, other));
    EXPECT_FALSE(other);
    try {
        store->Save<Thing>(none, New<Thing>());
        FAIL();
    } catch (const KeyNotFoundException& failure) {
        EXPECT_EQ(failure.Data().at("type"), "Qz.DeferredSim.Thing");
    }
}
