#include "screens/assets/ShippedAssetLoader.h"
#include "engine/TestWorld.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/animation/Clip.h"

namespace Brackwen::Client {
namespace {

TEST(ShippedAssetLoaderTest, LoadsEachTypeFromItsFolderOrReturnsNull) {
    const Engine::Testing::TestFolder folder;
    folder.Write("screens/Card.json", R"({"name": "Card"})");
    folder.Write("sounds/machine/Stop.ogg", "any bytes");
    folder.Write("animations/Wave.json", R"({"length": 2})");
    folder.Write("animations/Broken.json", "{");
    Templates templates(folder.path + "screens");
    AnimationFiles animations(folder.path + "animations", templates.Fields);
    Assets files(folder.path);
    SynchronizationContext mainThread;
    const auto loader = New<ShippedAssetLoader>(templates, files, mainThread);

    EXPECT_EQ(loader->Load<SceneObject>("/Card")->Name, "Card");
    EXPECT_EQ(loader->Load<Sound>("machine/Stop")->File->size(), 9u);
    EXPECT_EQ(loader->Load<Clip>("Wave")->Length, 2);
    EXPECT_FALSE(loader->Load<SceneObject>("Wave"));
    EXPECT_FALSE(loader->Load<Sound>("Stop"));
    EXPECT_FALSE(loader->Load<Clip>("Card"));
    EXPECT_FALSE(loader->Load<Clip>("Broken"));

    folder.Write("screens/Broken.json", "{");
    EXPECT_FALSE(loader->Load<SceneObject>("/Broken"));
    bool isMissing = false; // the callback must also be called for a damaged template
    loader->Load(TypeOf<SceneObject>(), "/Broken", loader, [&](const Ref<Object>& asset) { isMissing = !asset; });
    mainThread.Pump();
    EXPECT_TRUE(isMissing);
}

} // namespace
} // namespace Brackwen::Client
