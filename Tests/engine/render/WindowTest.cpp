#include "engine/testing/Stage.h"

#include <SDL2/SDL.h>

using namespace Qz;
using namespace Qz::Engine;

TEST(Windows, ForwardMouseTouchAndKeyEvents) {
    Stage stage({}, {.size = {400, 300}});
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Test", 400, 300);
    Pointer& input = stage.Device->Input;
    const auto push = [](uint32_t type, auto fill) {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    };
    push(SDL_MOUSEBUTTONDOWN,
         [](SDL_Event& e) { e.button.button = SDL_BUTTON_LEFT, e.button.x = 100, e.button.y = 20; });
    push(SDL_MOUSEBUTTONDOWN, [](SDL_Event& e) { e.button.button = SDL_BUTTON_RIGHT; }); // the right button is ignored
    const auto touch = [&](uint32_t type, int64_t id) {
        push(type, [&](SDL_Event& e) { e.tfinger.fingerId = id, e.tfinger.x = 0.5f, e.tfinger.y = 0.25f; });
    };
    touch(SDL_FINGERDOWN, 70'001);
    push(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym.sym = SDLK_ESCAPE; });
    EXPECT_TRUE(window.Poll(input));
    stage.Frame();
    ASSERT_EQ(input.Fingers().size(), 2u);
    EXPECT_EQ(input.Fingers()[0].finger, Pointer::cMouse);
    EXPECT_EQ(input.Fingers()[0].position, (Vec2{100, 280})); // y is measured from the bottom
    EXPECT_EQ(input.Fingers()[1].finger, 0);
    EXPECT_EQ(input.Fingers()[1].position, (Vec2{200, 225}));
    EXPECT_TRUE(input.WentDown(Key::Back));
    push(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym.sym = SDLK_ESCAPE, e.key.repeat = 1; });
    push(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym.sym = SDLK_RETURN, e.key.repeat = 1; });
    EXPECT_TRUE(window.Poll(input));
    stage.Frame();
    EXPECT_FALSE(input.WentDown(Key::Back)); // key repeats are ignored
    EXPECT_FALSE(input.WentDown(Key::Enter));
    touch(SDL_FINGERUP, 70'001), touch(SDL_FINGERDOWN, 70'002); // each tap has a new finger id
    EXPECT_TRUE(window.Poll(input));
    stage.Frame();
    EXPECT_EQ(input.Fingers().size(), 2u);
    EXPECT_TRUE(input.Fingers()[1].isDown);
    push(SDL_QUIT, [](SDL_Event&) {});
    EXPECT_FALSE(window.Poll(input));
}

// A phone may destroy the game's OpenGL context while the game is in the background. When SDL reports this, it has
// already created a new context.
TEST(Windows, CanDrawAfterTheGraphicsContextWasLost) {
    Stage stage({}, {.size = {400, 300}});
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Test", 40, 30);
    std::optional<Batch> batch(std::in_place);
    SDL_Window* const sdlWindow = SDL_GL_GetCurrentWindow();
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    ASSERT_TRUE(SDL_GL_CreateContext(sdlWindow));
    SDL_Event event{};
    event.type = SDL_RENDER_DEVICE_RESET;
    SDL_PushEvent(&event);
    EXPECT_TRUE(window.Poll(stage.Device->Input));
    ASSERT_TRUE(window.TakeLostGraphicsEvent());
    EXPECT_FALSE(window.TakeLostGraphicsEvent());

    batch.emplace();
    window.Clear();
    const Color red{1, 0, 0, 1};
    batch->Begin({40, 30});
    batch->Add(Matrix(), {.area = {{-1, -1}, {2, 2}}, .top = red, .bottom = red});
    batch->End();
    EXPECT_EQ(window.Pixels().At(20, 15), 0xff0000ffu);
}
