#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "engine/testing/Stage.h"
#include "runtime/io/Files.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace Qz;
using namespace Qz::Engine;

TEST(Assets, LoadPicturesImmediatelyOrInTheBackground) {
    Stage stage;
    Assets& files = stage.Files;
    const Task<Ref<Picture>> later = files.LoadPicture("frame");
    while (!later.HasEnded()) stage.Frame();
    EXPECT_EQ(later.Result()->Size(), (Vec2{128, 128}));
    EXPECT_EQ(later.Result()->Border().top, 52);
    EXPECT_EQ(files.GetPicture("frame"), later.Result());

    EXPECT_FALSE(files.HasPicture("nowhere"));
    EXPECT_FALSE(files.HasPicture("../pictures/frame")) << "names must not lead outside the folder";
    EXPECT_FALSE(files.TryPicture("nowhere"));
    EXPECT_THROW(files.GetPicture("nowhere"), IOException);

    // Screens request a picture in every frame until it is downloaded. Each error must be logged only once.
    const auto log = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
    const auto before = std::exchange(Core::QzLogger::DefaultLogger, log);
    std::optional<std::string> content;
    files.Provide("awaited", [&] { return content; });
    for (int32_t frames = 0; frames < 3; ++frames) EXPECT_FALSE(files.TryPicture("awaited"));
    content = "damaged";
    for (int32_t frames = 0; frames < 3; ++frames) EXPECT_FALSE(files.TryPicture("awaited"));
    Core::QzLogger::DefaultLogger = before;
    std::vector<std::string> errors;
    log->Foreach([&](const auto& entry) { errors.push_back(entry.Message); });
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("no picture"), testing::StartsWith("awaited: ")));
    content = ReadTextFile(files.Folder() + "/pictures/frame.svg");
    EXPECT_TRUE(files.TryPicture("awaited"));
}

TEST(Pictures, AreCachedForEachScaleUntilTheAtlasIsFull) {
    Atlas atlas;
    const Ref<Picture> picture = Stage().Files.GetPicture("text/star"); // 64 x 64 pixels
    const auto width = [&](float scale) {
        return std::lround(picture->PlaceOn(atlas, scale).source.size.x * Atlas::cSize);
    };
    EXPECT_EQ(width(1), 64);
    EXPECT_EQ(width(1.3f), 91);
    EXPECT_EQ(width(0.5f), 32);
    EXPECT_EQ(atlas.TakeUploads().size(), 3u);
    EXPECT_EQ(width(1.4f), 91);
    EXPECT_EQ(atlas.TakeUploads().size(), 0u);

    const uint64_t owner = Atlas::NewOwner();
    // Finds cPages + 1 pictures, each of which needs its own page. Returns how many had to be drawn.
    const auto fillPages = [&] {
        for (uint32_t i = 0; i <= Atlas::cPages; ++i)
            EXPECT_EQ(atlas.Find({owner, i}, [] { return Bitmap(Atlas::cSize / 2, Atlas::cSize / 2); }).page, i);
        return atlas.TakeUploads().size();
    };
    EXPECT_EQ(fillPages(), Atlas::cPages + 1u); // the pictures of one frame may need more than cPages pages
    atlas.BeginFrame();
    EXPECT_EQ(fillPages(), 0u);
    for (int32_t frames = 0; frames < 2; ++frames) {
        atlas.BeginFrame();
        picture->PlaceOn(atlas, 1);
    }
    EXPECT_EQ(atlas.Find({Atlas::NewOwner()}, [] { return Bitmap(Atlas::cSize / 2, Atlas::cSize / 2); }).page, 1);
    atlas.TakeUploads();
    EXPECT_EQ(width(1), 64);
    EXPECT_EQ(atlas.TakeUploads().size(), 0u) << "pages that are still shown aren't emptied";

    EXPECT_EQ(width(32), Atlas::cSize - 2);
    EXPECT_EQ(width(60), Atlas::cSize - 2);
    EXPECT_EQ(atlas.TakeUploads().size(), 1u) << "the largest size is drawn once for all scales above it";
}

TEST(Pictures, AreBlurredUntilTheyHaveBeenDrawnInTheBackground) {
    ThreadPool background(1);
    Atlas atlas(&background);
    const Ref<Picture> picture = Stage().Files.GetPicture("frame"); // 128 x 128 pixels
    const auto width = [&](float scale) {
        return std::lround(picture->PlaceOn(atlas, scale).source.size.x * Atlas::cSize);
    };
    EXPECT_EQ(width(8), 256);
    while (background.IsWorking()) std::this_thread::yield();
    EXPECT_EQ(width(8), 256) << "the atlas doesn't change during a frame";
    atlas.BeginFrame();
    EXPECT_EQ(width(8), 1024);
    EXPECT_EQ(width(4), 1024) << "a sharp picture mustn't look blurred while it shrinks";
}

// JPEG files can be twice as wide as the widest picture that we can draw.
TEST(Pictures, TooWideJpegsAreRejected) {
    constexpr uint16_t cWidth = 40000;
    std::string jpeg = "\xff\xd8\xff\xdb";
    const auto add = [&](std::initializer_list<int> bytes) { jpeg.append(bytes.begin(), bytes.end()); };
    add({0, 67, 0});
    jpeg.append(64, 1);                                                          // quantization table
    add({0xff, 0xc0, 0, 11, 8, 0, 1, cWidth >> 8, cWidth & 255, 1, 1, 0x11, 0}); // header: one row, one component
    for (const int table : {0x00, 0x10}) {                                       // Huffman tables with only the code 0
        add({0xff, 0xc4, 0, 20, table, 1});
        jpeg.append(16, 0);
    }
    add({0xff, 0xda, 0, 8, 1, 1, 0, 0, 63, 0});
    jpeg.append(cWidth / 8 / 4, 0); // grey blocks
    add({0xff, 0xd9});
    EXPECT_THROW(New<Picture>("wide", "wide.jpg", jpeg), IOException);
}
