#include "screens/frame/EngineUtils.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {

TEST(EngineUtilsTest, ProtoIdIsComputedFromTheContentPath) {
    EngineSerializedProtoID room;
    EXPECT_EQ(room.ProtoID(), 0);
    TypeOf<EngineSerializedProtoID>().FindField("_protoPath")->Write(Place::Of(room), "zidor_rooms.harbour");
    EXPECT_EQ(room.ProtoID(), ProtoIDGen::FromPath("zidor_rooms.harbour"));
}

} // namespace Brackwen::Client
