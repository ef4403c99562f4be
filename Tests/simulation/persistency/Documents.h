#pragma once
// Documents for tests of the persistency store: a simulation, and boards that refer to the simulation and its objects.
#include "simulation/SimFixtures.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"
#include "simulation/persistency/LazyPersistencyStore.h"
#include "simulation/persistency/PersistencyRef.h"

namespace Qz::DeferredSim {

class Board : public Object {
public:
    static inline std::function<void()> sOnLoaded;

    static void Describe(DescriptionOf<Board>& type) {
        using Serialization::SerializedField;
        type.Mark(Serialization::SerializedType().PostDeserialize(&Board::OnLoaded));
        type.Constructor<>();
        type.Field("title", &Board::title).Mark(SerializedField());
        type.Field("sim", &Board::sim).Mark(SerializedField());
        type.Field("links", &Board::links).Mark(SerializedField());
    }

    std::string title;
    PersistencyRef<FrameSim> sim;
    std::vector<PersistencyRef<ISimTimerCallbackHandler>> links;

private:
    void OnLoaded() {
        if (sOnLoaded) sOnLoaded();
    }
};

inline const PersistenceID cSim("frame_sim"), cBoard("board"), cNotes("notes");

inline Ref<LazyPersistencyStore> NewStore() {
    auto archivers = New<ArchiverRegistry>();
    archivers->Register<FrameSim>(New<DefaultArchiver<FrameSim>>());
    archivers->Register<Board>(New<DefaultArchiver<Board>>());
    archivers->Register<Value>(New<DefaultArchiver<Value>>());
    archivers->Register<RemovedRootObjectData>(New<DefaultArchiver<RemovedRootObjectData>>());
    auto store = New<LazyPersistencyStore>(archivers);
    store->RegisterUniqueTypeID(TypeOf<FrameSim>(), cSim);
    return store;
}

inline Ref<Board> NewBoard(std::string title, const Ref<FrameSim>& sim) {
    auto board = New<Board>();
    board->title = std::move(title);
    board->sim = PersistencyRef<FrameSim>(cSim, sim);
    for (const Ref<Thing>& thing : sim->things) board->links.emplace_back(cSim, thing);
    return board;
}

// Returns the names of the objects that a board links to, such as "a, b, -". A null target is shown as "-".
inline std::string NamesOfLinkedThings(const Board& board, PersistentLoadOp loadOp = PersistentLoadOp::ReadOnly) {
    std::string names;
    for (const auto& link : board.links) {
        const Ref<Thing> thing = link.GetTarget(loadOp).As<Thing>();
        names += (names.empty() ? "" : ", ") + (thing ? thing->name : "-");
    }
    return names;
}

} // namespace Qz::DeferredSim
