#include "engine/templates/Templates.h"

#include "engine/TestWorld.h"
#include "engine/templates/Pieces.h"
#include "engine/templates/TemplateCheck.h"

namespace Qz::Engine::Testing {
namespace {

class TemplatesTest : public testing::Test, protected TestWorld {
protected:
    TemplatesTest() { RegisterTestComponents(); }
    TestFolder folder;
    Templates templates{folder.path};
};

TEST_F(TemplatesTest, FillsFieldsOfEveryKind) {
    folder.Write("UI/Spark.json", R"({"name": "Spark"})");
    folder.Write("Hall.json", R"({
        "name": "Hall", "place": {"anchorMin": [0, 0], "scale": [2, 2]},
        "components": [{"type": "Lamp", "enabled": false, "_color": "#ff0000", "_shape": "Square", "_text": "Hi",
                        "_watts": 60, "_limit": 2, "_points": [[1, 2], {"y": 3}], "_glow": [[0, 0, 0, 1], [1, 1, 1]],
                        "_next": "Stairs/Landing:Lamp", "_targets": ["Stairs", ""], "_sparkTemplate": "UI/Spark",
                        "_onTap": [{"target": "Stairs/Landing", "method": "Switch", "arguments": [true, 3]}]}],
        "children": [{"name": "Stairs", "active": false,
                      "children": [{"name": "Landing", "components": [{"type": "Lamp", "_next": ":Lamp"}]}]}] })");
    const Ref<SceneObject> hall = templates.Get("Hall").Instantiate(&world.Root());
    const Lamp& lamp = *hall->Get<Lamp>();
    SceneObject& landing = *hall->Find("Stairs/Landing");
    EXPECT_EQ(hall->Place.scale, (Vec2{2, 2}));
    EXPECT_FALSE(lamp.IsEnabled() || hall->Find("Stairs")->IsActive());
    EXPECT_EQ(lamp._color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(lamp._shape, Shape::Square);
    EXPECT_EQ(lamp._text + std::to_string(lamp._watts), "Hi60");
    EXPECT_EQ(lamp._limit, 2);
    EXPECT_THAT(lamp._points, testing::ElementsAre(Vec2{1, 2}, Vec2{0, 3}));
    EXPECT_NEAR(lamp._glow.At(0.25f), 0.25f, 1e-6);
    EXPECT_EQ(lamp._next.Get(), landing.Get<Lamp>()); // the lamp in the copy, not in the template
    EXPECT_EQ(landing.Get<Lamp>()->_next.Get(), &lamp);
    EXPECT_EQ(lamp._targets[1].Get(), hall.Get());
    EXPECT_EQ(lamp._sparkTemplate->Name, "Spark");
    Invoke(lamp._onTap);
    EXPECT_EQ(landing.Get<Lamp>()->log, "on3 ");
}

TEST_F(TemplatesTest, FieldsOfNestedTemplatesCanBeOverridden) {
    folder.Write("Lamp.json", R"({"name": "Lamp", "children": [
        {"name": "Bulb", "components": [{"type": "Lamp", "_watts": 40, "_text": "old", "_next": ":Lamp"}]}],
        "components": [{"type": "Lamp"}]})");
    folder.Write("Room.json", R"({"name": "Room", "components": [{"type": "Lamp"}], "children": [
        {"template": "Lamp", "name": "Left", "set": {"Bulb:Lamp": {"_text": "new", "_next": ":Lamp"}}},
        {"template": "Lamp"}]})");
    const SceneObject& room = templates.Get("Room");
    const Lamp &left = *room.Find("Left/Bulb")->Get<Lamp>(), &other = *room.Find("Lamp/Bulb")->Get<Lamp>();
    EXPECT_EQ(left._text + std::to_string(left._watts), "new40");
    EXPECT_EQ(left._next.Get(), room.Get<Lamp>()); // the path starts at the root of the file that contains it
    EXPECT_EQ(other._text, "old");
    EXPECT_EQ(other._next.Get(), room.Find("Lamp")->Get<Lamp>());
}

TEST_F(TemplatesTest, ErrorsNameTheFileAndThePlaceInIt) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"name": )", "Bad.json: The JSON text can't be read at line 1, column 10: incomplete JSON."},
        {R"({"name": "A", "colour": 1})", "Bad.json: A.colour: Qz.Engine.SceneObject has no field colour."},
        {R"({"name": "A", "children": [{"name": "B", "components": [{"type": "Lump"}]}]})",
         "Bad.json: A/B:Lump: No component is called Lump."},
        {R"({"name": "A", "components": [{"type": "Lamp", "_points": [[1, 2], [1, true, 3]]}]})",
         "Bad.json: A:Lamp._points[1]: Qz.Engine.Vec2 has only 2 fields."},
        {R"({"name": "A", "components": [{"type": "Lamp", "_watts": "many"}]})",
         "Bad.json: A:Lamp._watts: \"many\" isn't a System.Int32."},
        {R"({"name": "A", "components": [{"type": "Lamp", "_color": "#12345g"}]})",
         "Bad.json: A:Lamp._color: A colour is written #rrggbb or #rrggbbaa, not #12345g."},
        {R"({"name": "A", "children": [{"name": "B", "components": [{"type": "Lamp", "_next": "C:Lamp"}]}]})",
         "Bad.json: A/B: The template has no object C."},
        {R"({"name": "A", "components": [{"type": "Lamp", "_onTap": [{"target": "", "method": "Swich"}]}]})",
         "Bad.json: A:Lamp._onTap: Qz.Engine.SceneObject has no method Swich."},
        {R"({"name": "A", "children": [{"template": "Bad"}]})", "Bad.json: A/Bad: The template Bad contains itself."},
    };
    for (const auto& [text, message] : cases) {
        folder.Write("Bad.json", text);
        EXPECT_THAT(CheckTemplates(templates), testing::ElementsAre(message));
    }
    folder.Write("Bad.json", "{}"); // the file is read again once it is corrected
    folder.Write("Deep/Other.json", R"({"template": "Missing"})");
    EXPECT_THAT(CheckTemplates(templates), testing::ElementsAre(testing::StartsWith("Deep/Other.json: ")));
}

} // namespace
} // namespace Qz::Engine::Testing
