#include "engine/TestWorld.h"
#include "engine/scene/MethodCall.h"
#include "engine/scene/Probe.h"
#include "engine/scene/Scenes.h"

namespace Qz::Engine::Testing {
namespace {

class SceneObjectTest : public testing::Test, protected TestWorld {};

TEST_F(SceneObjectTest, IsFoundByPathAndByComponent) {
    SceneObject &card = Add("Card"), &empty = Add("Row", &card), &row = Add("Row", &card), &label = Add("Label", &row);
    label.Add<Probe>();
    empty.SetActive(false);
    EXPECT_EQ(card.Find("Row/Label"), &label); // the label is in the second of two objects called Row
    EXPECT_EQ(card.Find("Row/Number"), nullptr);
    EXPECT_EQ(card.GetBelow<Probe>(), label.Get<Probe>());
    row.SetActive(false);
    EXPECT_EQ(card.GetBelow<Probe>(), label.Get<Probe>());
    EXPECT_EQ(card.GetBelow<Probe>(Among::Active), nullptr);
    Probe& above = card.Add<Probe>();
    EXPECT_EQ(label.GetAbove<Probe>(), label.Get<Probe>());
    EXPECT_EQ(row.GetAbove<Probe>(), &above);
    EXPECT_THAT(card.GetAllBelow<Probe>(), testing::ElementsAre(&above, label.Get<Probe>()));
}

TEST_F(SceneObjectTest, CanKeepItsWorldPlaceUnderANewParent) {
    SceneObject &left = Add("Left"), &right = Add("Right"), &coin = Add("Coin", &left);
    left.Area = {{-50, -50}, {100, 100}};
    right.Area = {{0, 0}, {400, 200}};
    left.Place = {.position = {-300, 20}, .scale = {2, 2}, .turn = {0, 0, 90}};
    right.Place = {.position = {100, 0}, .turn = {20, 30, -45}};
    coin.Place = {.anchorMin = {0, 0}, .anchorMax = {1, 1}, .position = {10, 5}, .size = {-20, 0}, .turn = {0, 0, 10}};
    const auto seen = [&] {
        const Matrix m = coin.ToWorld();
        return std::vector{m.x.x, m.x.y, m.x.z, m.y.x, m.y.y, m.y.z, m.o.x, m.o.y, m.o.z};
    };
    const std::vector<float> before = seen();
    coin.SetParent(&right, 0, Keep::WorldPlace);
    EXPECT_THAT(seen(), testing::Pointwise(testing::FloatNear(1e-3f), before));
    EXPECT_EQ(coin.Place.size + right.Area.size, (Vec2{80, 100}));
    coin.SetWorldPosition({7, 8, 9});
    EXPECT_NEAR(coin.WorldPosition().x, 7, 1e-3);
    EXPECT_NEAR(coin.WorldPosition().z, 9, 1e-3);
}

TEST_F(SceneObjectTest, SeveralScenesCanBeOpen) {
    const Ref<SceneObject> model = New<SceneObject>();
    const Ref<SceneObject> root = MakeProbe("Root", model.Get());
    Scenes scenes(world);
    std::vector<std::string> changes;
    scenes.ActiveChanged = [&](const std::string& from, const std::string& to) { changes.push_back(from + ">" + to); };
    scenes.Opened = [&](const std::string& name) { changes.push_back("+" + name); };
    scenes.Closed = [&](const std::string& name) { changes.push_back("-" + name); };
    EXPECT_THROW(scenes.Active(), InvalidOperationException);
    SceneObject& lobby = scenes.Open("Lobby", *model);
    SceneObject& room = scenes.Open("Room", *model);
    EXPECT_THROW(scenes.Open("Room", *model), InvalidOperationException);
    EXPECT_EQ(&scenes.Active(), &lobby);
    scenes.MakeActive(room);
    scenes.Close("Room");
    EXPECT_EQ(&scenes.Active(), &lobby);
    EXPECT_EQ(scenes.Find("Room"), nullptr);
    EXPECT_THAT(changes, testing::ElementsAre(">Lobby", "+Lobby", "+Room", "Lobby>Room", "Room>Lobby", "-Room"));
    Frame();
    EXPECT_THAT(world.Root().Children(), testing::ElementsAre(RefTo(&lobby)));
    EXPECT_TRUE(lobby.Find("Root")->IsActive());
}

enum class Mood { Calm, Wild };
QZ_ENUMERATION(Mood, Calm, Wild)

class Dancer : public Component {
public:
    static void Describe(DescriptionOf<Dancer>& type) {
        type.Base<Component>();
        type.Constructor<>();
        type.Method("Dance", &Dancer::Dance, {"steps", "mood"}).Defaults({Value(Mood::Calm)});
    }
    void Dance(float steps, Mood mood) { danced += steps * (mood == Mood::Wild ? 10 : 1); }
    float danced = 0;
};

TEST_F(SceneObjectTest, MethodsAreCalledByName) {
    SceneObject &floor = Add("Floor"), &corner = Add("Corner", &floor);
    floor.Add<Probe>();
    Dancer &ann = floor.Add<Dancer>(), &bob = floor.Add<Dancer>(), &eve = corner.Add<Dancer>();
    EXPECT_TRUE(CallMethod(floor, "Dance", {2}));
    EXPECT_TRUE(CallMethod(ann, "Dance", {int64_t{3}, "Wild"}));
    EXPECT_TRUE(BroadcastMethod(floor, "Dance", {0.5}));
    EXPECT_FALSE(BroadcastMethod(floor, "Sing"));
    EXPECT_EQ(ann.danced, 32.5f);
    EXPECT_EQ(bob.danced, 2.5f);
    EXPECT_EQ(eve.danced, 0.5f);
    EXPECT_TRUE(CallMethod(corner, "SetActive", {false}));
    EXPECT_FALSE(corner.IsActive());
    EXPECT_THROW(CallMethod(floor, "Dance"), ArgumentException);
    EXPECT_THROW((MethodCall{&floor, "Sing", {}}).Check(), KeyNotFoundException);
}

} // namespace
} // namespace Qz::Engine::Testing
