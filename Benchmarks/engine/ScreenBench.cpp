// Measures a frame of a screen with many objects, compared with drawing only its rectangles. Also measures
// instantiating a template, compared with copying plain structs.
#include "engine/testing/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

using namespace Qz;
using namespace Qz::Engine;

namespace {

constexpr const char* cScreens = "Tests/engine/screens";

// The screen "Room" from the engine's tests, with `objects` / 3 spaces added to its card. Each space consists of three
// visible objects.
struct FullRoom : Stage {
    explicit FullRoom(int64_t objects) : Stage("Room", {.screens = cScreens}) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        window = std::make_unique<Window>("Benchmark", 720, 1280);
        batch = std::make_unique<Batch>();
        Grid& grid = Get<Grid>("Card/Spaces");
        for (int64_t i = 0; i < objects / 3; ++i)
            Screens.Get("Space").Instantiate(&grid.Owner())->Find("Number")->Get<Label>()->_text =
                std::to_string(i % 75 + 1);
        while (grid._count * grid._count < objects / 3) ++grid._count;
        grid._sharesRoom = true;
        grid._spacing = {1, 1};
        Device->Output.batch = batch.get();
        Frame();
    }
    ~FullRoom() { Device->Output.batch = nullptr; }

    // Returns the vertices of all visible rectangles, with two triangles per rectangle.
    std::vector<Vec2> Rectangles() const {
        std::vector<Vec2> all;
        Collect(*Shown, all);
        return all;
    }

    std::unique_ptr<Window> window;
    std::unique_ptr<Batch> batch;

private:
    static void Collect(const SceneObject& object, std::vector<Vec2>& into) {
        if (!object.IsActive()) return;
        if (object.Get<Graphic>())
            for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{0, 1}, Vec2{1, 0}, Vec2{1, 1}}) {
                const Vec4 p = object.ToClip.Place(object.Area.min + object.Area.size * corner);
                into.push_back({p.x / p.w, p.y / p.w});
            }
        for (const auto& child : object.Children()) Collect(*child, into);
    }
};

void FrameDrawn(benchmark::State& state) {
    FullRoom room(state.range(0));
    for (auto _ : state) {
        room.Frame();
        glFinish();
    }
    state.counters["quads"] = static_cast<double>(room.batch->Quads);
    state.counters["calls"] = room.batch->DrawCalls;
}
void FrameUndrawn(benchmark::State& state) {
    FullRoom room(state.range(0));
    room.Device->Output.batch = nullptr;
    for (auto _ : state) room.Frame();
}
void RectanglesInOneCall(benchmark::State& state) {
    FullRoom room(state.range(0));
    const std::vector<Vec2> corners = room.Rectangles();
    const char* texts[] = {
        "#version 300 es\nlayout(location=0) in vec2 at; void main() { gl_Position = vec4(at, 0, 1); }",
        "#version 300 es\nprecision mediump float; out vec4 color; void main() { color = vec4(0.1); }"};
    const GLuint program = glCreateProgram();
    for (int i = 0; i < 2; ++i) {
        const GLuint shader = glCreateShader(i ? GL_FRAGMENT_SHADER : GL_VERTEX_SHADER);
        glShaderSource(shader, 1, &texts[i], nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    GLuint vertices, buffer;
    glGenVertexArrays(1, &vertices);
    glBindVertexArray(vertices);
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Vec2)), corners.data(),
                 GL_STATIC_DRAW);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    for (auto _ : state) {
        glUseProgram(program);
        glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(corners.size()));
        glFinish();
    }
    state.counters["quads"] = static_cast<double>(corners.size()) / 6;
}

void CopyTemplate(benchmark::State& state) {
    Stage stage({}, {.screens = cScreens});
    const SceneObject& space = stage.Screens.Get("Space");
    for (auto _ : state) benchmark::DoNotOptimize(space.Instantiate(nullptr));
    state.SetItemsProcessed(state.iterations());
}
// A plain struct with the same number of components and children as a template's object.
struct PlainObject {
    std::string name;
    Placement place;
    std::vector<std::array<char, sizeof(Image)>> components;
    std::vector<PlainObject> children;
};
PlainObject PlainOf(const SceneObject& object) {
    PlainObject plain{object.Name, object.Place, {}, {}};
    plain.components.resize(object.Components().size());
    for (const auto& child : object.Children()) plain.children.push_back(PlainOf(*child));
    return plain;
}
void CopyStructs(benchmark::State& state) {
    Stage stage({}, {.screens = cScreens});
    const PlainObject plain = PlainOf(stage.Screens.Get("Space"));
    for (auto _ : state) benchmark::DoNotOptimize(PlainObject(plain));
    state.SetItemsProcessed(state.iterations());
}

BENCHMARK(FrameDrawn)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(RectanglesInOneCall)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameUndrawn)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(CopyTemplate);
BENCHMARK(CopyStructs);

} // namespace
