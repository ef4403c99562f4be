#include "serialization/registration/SerializationTypes.h"

#include "core/containers/IdMap.h"
#include "core/helpers/Either.h"
#include "core/localization/LocalizedString.h"
#include "core/random/LCGRandom.h"
#include "core/stats/AccumulatedValue.h"
#include "core/stats/ClampedValue.h"
#include "core/stats/ModifiedStat.h"
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"
#include "core/utilities/QzBindable.h"
#include "runtime/collections/HashSet.h"
#include "runtime/types/Types.h"

namespace Qz::Serialization {

using namespace Core;
using namespace Core::Math;

template<class... T> static void Register() { Types::Register({&TypeOf<T>()...}); }

template<class... Items> static void RegisterTuples() {
    Register<std::tuple<Items...>>();
    if constexpr (sizeof...(Items) < 8) RegisterTuples<Items..., Param<sizeof...(Items)>>();
}

void RegisterSerializationTypes() {
    using A = Param<0>;
    using B = Param<1>;
    Register<std::vector<A>, HashSet<A>, Dictionary<A, B>, Either<A, B>, QzBindable<A>>();
    Register<Collections::IdMap<A, B>, Collections::SerializationMomento<A>, Collections::SerializationEntryInfo<A>,
             Collections::SerializationHoleInfo>();
    Register<FModified, IModified, FModifiedStat, IModifiedStat, FPoolStat, IPoolStat, FClamped, IClamped, FAccumulated,
             IAccumulated, FPrioritizedValue, IPrioritizedValue>();
    Register<ModifierAccumulator, AccumulatedQuantityOf<A>, PrioritizedQuantity<A>, LCGRandom, LocalizedString>();
    RegisterTuples<A>();
}

} // namespace Qz::Serialization
