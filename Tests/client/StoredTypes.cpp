// The tests run with the same knowledge of stored types as the game, which has it before anything else.
#include "client/session/GameContent.h"

#include <gtest/gtest.h>

namespace Brackwen::Client {
namespace {

struct StoredTypes : testing::Environment {
    void SetUp() override { RegisterStoredTypes(StreamingAssets("installed")); }
};
[[maybe_unused]] testing::Environment* const sStoredTypes = testing::AddGlobalTestEnvironment(new StoredTypes);

} // namespace
} // namespace Brackwen::Client
