/*
 * Measures what the engine's drawing costs: sixty moving cards, an unchanging screen, newly
 * arriving pictures and freshly laid out text. Scene builds the cards from engine objects and
 * SingleCall builds the same rectangles by hand; both take their geometry from PlaceOf and
 * PositionOf, so that their times can be compared. Scene starts the engine and opens the window in
 * its constructor and ends the engine in its destructor, so it has to be made before a SingleCall,
 * whose constructor already calls OpenGL. The two text benchmarks start and end the engine
 * themselves and open no window.
 */
#include <algorithm>
#include <chrono>
#include <vector>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "bench/engine/ThreadTime.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/ShownDrawables.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TextLayout.h"
#include "engine/draw/Window.h"

namespace {

constexpr int Width = 1280, Height = 720;
constexpr int Cards = 60, Elements = 14, Labels = 4;
constexpr const char* Texts[Labels] = {"Velvet Constable", "12", "Creature", "<b>Guard</b>, Ward"};

// X and Y are the lower corner, measured from the middle of the card, in units that equal window
// pixels.
struct Place {
    float X, Y, Width, Height;
};

// Of a part within its card: the frame, then ornaments, then lines of text.
Place PlaceOf(int part) {
    if (part == 0)
        return {-50, -70, 100, 140};
    // Five columns and four rows share no common factor, so the thirteen ornaments get thirteen
    // different places, though neighbours overlap. Part 6 has column 1 and row 2: x = -45 + 17 =
    // -28, y = -60 + 60 = 0.
    if (part < Elements)
        return {static_cast<float>(-45 + 17 * (part % 5)), static_cast<float>(-60 + 30 * (part % 4)), 30, 30};
    return {-40, static_cast<float>(-50 + 28 * (part - Elements)), 80, 18};
}

// The middle of a card, which circles with radius 8 around its cell in a grid of twelve columns.
// Card 13 has column 1 and row 1, so its cell is at 104 + 68 = 172 and 142 + 76 = 218. Each card
// is half a radian ahead of the one before, and a full circle takes about 63 frames.
Vector3 PositionOf(int card, int frame) {
    float angle = 0.1f * static_cast<float>(frame + 5 * card);
    return {static_cast<float>(card % 12) * 104 + 68 + 8 * std::cos(angle),
            static_cast<float>(card / 12) * 142 + 76 + 8 * std::sin(angle), 0};
}

class Writing : public Renderer {
    DESCRIBED(Writing, Renderer)

public:
    TextLayout Text;

    Bounds WorldBounds() const override { return {}; }
    // Moving a card changes only the matrix passed on here; Text keeps the format, box and words
    // that AddCard gave it.
    void Paint(DrawList& list, DrawStyle style) override {
        list.Add(Text, Transform().WorldMatrix(), Colour::White, style);
    }
};
DESCRIBE(Writing) {}

Asset<Sprite> MakeSprite(int part) {
    Place place = PlaceOf(part);
    Picture picture(static_cast<int>(place.Width), static_cast<int>(place.Height));
    // Every fourth byte is 230, the rest form a pattern that starts at 31 times the part, cut to
    // eight bits. Part 9 starts with 279 - 256 = 23. The start differs for each of the fourteen
    // parts, so no two sprites have the same picture.
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
        picture.Pixels[i] = static_cast<uint8_t>(i % 4 == 3 ? 230 : i * 7 + static_cast<size_t>(part) * 31);
    auto sprite = Make<Sprite>(Make<Texture>(std::move(picture)));
    // One pixel to a unit gives the sprite the size that PlaceOf states: the frame's picture of
    // 100 by 140 pixels covers 100 by 140 units.
    sprite->SetPixelsPerUnit(1);
    return sprite;
}

// Sixty cards as the scene has them: an object for the card and one for each of its parts.
class Scene {
public:
    Scene() {
        Engine::Start({.IsHeadless = true, .Width = Width, .Height = Height});
        Window::Open({.Width = Width, .Height = Height, .IsHidden = true});
        QualityLevels::Set(0);
        auto camera = SceneObject::Make("Camera")->AddComponent<Camera>();
        camera->SetOrthographic(true);
        // Half the window's height as the size, and the camera in the middle of the window, make a
        // world unit one pixel with the origin in a corner. SingleCall::AddQuad assumes the same
        // scale.
        camera->SetOrthographicSize(Height / 2.f);
        camera->Transform().SetPosition({Width / 2.f, Height / 2.f, -10});
        // Made once and shared by all cards: 14 sprites serve 60 * 14 = 840 renderers.
        std::vector<Asset<Sprite>> sprites;
        for (int part = 0; part < Elements; ++part)
            sprites.push_back(MakeSprite(part));
        for (int card = 0; card < Cards; ++card)
            AddCard(sprites);
    }
    ~Scene() { Engine::End(); }

    // Sets the place of the card objects alone; the parts are their children and follow.
    // PositionOf depends on nothing but card and frame, so SingleCall gets the same places from
    // the same frame number.
    void Move(int frame) {
        for (int card = 0; card < Cards; ++card)
            _cards[static_cast<size_t>(card)]->Transform().SetPosition(PositionOf(card, frame));
    }

private:
    void AddCard(const std::vector<Asset<Sprite>>& sprites) {
        auto card = SceneObject::Make("Card");
        _cards.push_back(card);
        for (int part = 0; part < Elements + Labels; ++part) {
            auto object = SceneObject::Make("Part", card.Get());
            Place place = PlaceOf(part);
            if (part < Elements) {
                // A sprite is placed by its middle, hence half the size is added: the frame lands
                // at -50 + 50 = 0. Each further part lies 0.01 nearer to the camera at z = -10,
                // which puts ornaments over the frame and text over both.
                object->Transform().SetLocalPosition(
                    {place.X + place.Width / 2, place.Y + place.Height / 2, -0.01f * static_cast<float>(part)});
                object->AddComponent<SpriteRenderer>()->SetSprite(sprites[static_cast<size_t>(part)]);
            } else {
                auto writing = object->AddComponent<Writing>();
                writing->Text.SetFormat({.Size = 14});
                // Here the box itself holds the offset within the card, so the object below stays
                // at the card's middle and differs only in depth.
                writing->Text.SetBox({place.X, place.Y, place.Width, place.Height});
                writing->Text.SetText(Texts[part - Elements]);
                object->Transform().SetLocalPosition({0, 0, -0.01f * static_cast<float>(part)});
            }
        }
    }

    std::vector<Ref<SceneObject>> _cards;
};

// The same quads by hand: one buffer, one texture, one call.
class SingleCall {
public:
    SingleCall() {
        _program = glCreateProgram();
        Attach(GL_VERTEX_SHADER,
               "#version 330 core\nlayout(location=0) in vec2 position; layout(location=1) in vec2 point;"
               "out vec2 uv; void main() { uv = point; gl_Position = vec4(position, 0, 1); }");
        Attach(GL_FRAGMENT_SHADER,
               "#version 330 core\nin vec2 uv; out vec4 pixel; uniform sampler2D picture;"
               "void main() { pixel = texture(picture, uv); }");
        glLinkProgram(_program);
        glGenTextures(1, &_texture);
        glBindTexture(GL_TEXTURE_2D, _texture);
        // Read as bytes on a little-endian machine, each pixel is 80 40 20 E6. The last, its
        // alpha, is 230 like every fourth byte in MakeSprite, so these quads have to be blended
        // too.
        std::vector<uint32_t> pixels(Side * Side, 0xE6204080);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, Side, Side, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        // Only level 0 is filled. The default filter for shrinking reads mipmaps, and without them
        // the texture would count as incomplete.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glGenVertexArrays(1, &_layout);
        glGenBuffers(2, _buffers);
        glBindVertexArray(_layout);
        glBindBuffer(GL_ARRAY_BUFFER, _buffers[0]);
        // The vertex array remembers this binding, so it must be bound first. Draw relies on that
        // and never binds the index buffer itself.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _buffers[1]);
        // Both pointers keep the buffer that is bound to GL_ARRAY_BUFFER at this moment. The
        // second starts at byte 8, after the two floats of Position.
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), reinterpret_cast<void*>(8));
        glEnableVertexAttribArray(0);
        glEnableVertexAttribArray(1);
    }

    // Must run before Draw, which only uploads and draws what is collected here: 60 * 18 = 1080
    // quads, or 4320 corners and 6480 indices. Clearing keeps the vectors' memory for the next
    // frame.
    void Prepare(int frame) {
        _corners.clear();
        _indices.clear();
        for (int card = 0; card < Cards; ++card) {
            Vector3 position = PositionOf(card, frame);
            for (int part = 0; part < Elements + Labels; ++part)
                AddQuad(position, part);
        }
    }

    void Draw() {
        // The engine's own frame runs between two calls of Draw, so target, viewport, blending and
        // bindings are set anew each time.
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, Width, Height);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        // Without a depth test the order of the indices decides what covers what, and Prepare adds
        // the parts of a card from back to front.
        glDisable(GL_DEPTH_TEST);
        glEnable(GL_BLEND);
        // The source is added as it is, so its colour has to be multiplied by alpha already.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glUseProgram(_program);
        glBindTexture(GL_TEXTURE_2D, _texture);
        glBindVertexArray(_layout);
        // Unlike the index buffer, this binding is not part of the vertex array, and the upload
        // below goes to whatever is bound.
        glBindBuffer(GL_ARRAY_BUFFER, _buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_corners.size() * sizeof(Corner)), _corners.data(),
                     GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(_indices.size() * sizeof(uint32_t)),
                     _indices.data(), GL_STREAM_DRAW);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(_indices.size()), GL_UNSIGNED_INT, nullptr);
        Window::Present();
    }

private:
    static constexpr int Side = 2048;
    struct Corner {
        Vector2 Position, Point;
    };

    void Attach(GLenum stage, const char* code) const {
        GLuint shader = glCreateShader(stage);
        glShaderSource(shader, 1, &code, nullptr);
        glCompileShader(shader);
        glAttachShader(_program, shader);
        // An attached shader is only marked for deletion here and lives on as long as the program
        // holds it.
        glDeleteShader(shader);
    }

    void AddQuad(const Vector3& card, int part) {
        Place place = PlaceOf(part);
        // Taken before the four corners are added, because the indices below count from the first
        // of them.
        auto first = static_cast<uint32_t>(_corners.size());
        for (Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
            Vector2 at{card.x + place.X + corner.x * place.Width, card.y + place.Y + corner.y * place.Height};
            // Window pixels become clip space from -1 to 1: x = 640 gives 0. Each part reads its
            // own strip of the texture, 110 texels after the last, which is more than the widest
            // part's 100. The last strip ends at 110 * 17 + 80 = 1950, within Side.
            _corners.push_back(
                {{at.x / Width * 2 - 1, at.y / Height * 2 - 1},
                 {(static_cast<float>(110 * part) + corner.x * place.Width) / Side, corner.y * place.Height / Side}});
        }
        // Two triangles that share the diagonal from corner 0 to corner 2.
        for (uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u})
            _indices.push_back(first + index);
    }

    GLuint _program = 0, _texture = 0, _layout = 0, _buffers[2] = {};
    std::vector<Corner> _corners;
    std::vector<uint32_t> _indices;
};

template <class Work>
double Measure(Work work) {
    auto start = std::chrono::steady_clock::now();
    work();
    // OpenGL may return before the work is done; waiting here brings the graphics device's part
    // into the time. A context must therefore be current.
    glFinish();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Reorders the values and needs at least one. With an even number it gives the upper of the two
// middle ones: of 300 values the one at index 150.
double Median(std::vector<double>& values) {
    std::nth_element(values.begin(), values.begin() + static_cast<ptrdiff_t>(values.size() / 2), values.end());
    return values[values.size() / 2];
}

// Both ways in turn, because the machine's load changes.
void SixtyMovingCards(benchmark::State& state) {
    Scene scene;
    SingleCall singleCall;
    std::vector<double> ours, single;
    int frame = 0;
    for (auto _ : state) {
        scene.Move(++frame);
        singleCall.Prepare(frame);
        // Moving the cards and preparing the quads stay outside both measurements. The engine's
        // share is the whole step, the other is upload, draw call and present.
        double time = Measure([] { Engine::Step(1 / 60.0); });
        // Only the engine's time is reported as the benchmark's own; the single call appears in
        // the counters alone.
        state.SetIterationTime(time);
        ours.push_back(time);
        single.push_back(Measure([&] { singleCall.Draw(); }));
    }
    state.counters["single_call_ms"] = Median(single) * 1000;
    state.counters["times_a_single_call"] = Median(ours) / Median(single);
    state.counters["draw_calls"] = Drawing::Statistics().DrawCalls;
}
BENCHMARK(SixtyMovingCards)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

// Our own share of a frame in which nothing changes, without the graphics driver's.
void IdleScreen(benchmark::State& state) {
    Scene scene;
    scene.Move(0);
    // A second of frames without movement, so that work done only for new or moved objects is over
    // before anything is read or timed.
    for (int i = 0; i < 60; ++i)
        Engine::Step(1 / 60.0);
    // A copy of the counts taken before the loop below draws into lists of its own.
    DrawStatistics idle = Drawing::Statistics();
    DrawView view = DrawView::Of(*Camera::All().front());
    for (auto _ : state) {
        DrawList list(view);
        for (Drawable* drawable : ShownDrawables())
            drawable->Draw(list);
    }
    state.counters["texts_laid_out_or_drawn"] = idle.TextsLaidOut + idle.TextsDrawn;
    state.counters["bytes_uploaded"] = static_cast<double>(idle.BytesUploaded);
}
BENCHMARK(IdleScreen)->Unit(benchmark::kMillisecond);

// Adds one more object with a texture of its own. The byte that fills it repeats after 256
// numbers, but the picture is a new one each time.
void AddNewPicture(int number) {
    constexpr int Side = 200;
    Picture picture(Side, Side);
    std::fill(picture.Pixels.begin(), picture.Pixels.end(), static_cast<uint8_t>(number));
    auto object = SceneObject::Make("Picture");
    object->Transform().SetPosition({Width / 2.f, Height / 2.f, 0});
    object->Transform().SetLocalScale({0.1f, 0.1f, 1});
    object->AddComponent<SpriteRenderer>()->SetSprite(Make<Sprite>(Make<Texture>(std::move(picture))));
}

// Nine card pictures in each frame that were never seen before, until they fill several pages of the atlas.
void PicturesArrive(benchmark::State& state) {
    std::vector<double> fastest;
    for (auto _ : state) {
        // Each run starts with a new engine and the same cards, so that frame 7 of one run can be
        // compared with frame 7 of another.
        Scene scene;
        for (int frame = 0; frame < 20; ++frame)
            Engine::Step(1 / 60.0);
        std::vector<double> frames;
        for (int frame = 0; frame < 60; ++frame) {
            // The numbers run from 0 to 9 * 59 + 8 = 539. Making the pictures is not timed, only
            // the step that first draws them.
            for (int i = 0; i < 9; ++i)
                AddNewPicture(9 * frame + i);
            frames.push_back(Milliseconds([] { Engine::Step(1 / 60.0); }));
        }
        // If frame 7 takes 3, 9 and 2 ms in three runs, 2 remains. The slowest frame reported
        // below is the largest of these minima, not a single outlier.
        KeepFastest(fastest, frames);
    }
    state.counters["slowest_frame_ms"] = *std::max_element(fastest.begin(), fastest.end());
    state.counters["median_frame_ms"] = Median(fastest);
    state.counters["draw_calls"] = Drawing::Statistics().DrawCalls;
}
BENCHMARK(PicturesArrive)->Unit(benchmark::kMillisecond)->Iterations(5);

constexpr const char* Rules =
    "<b>Summon:</b> Give another creature in this lane +2/+2 and <color=#9C2A1A>Guard</color>. Draw a card.";

void MeasureText(benchmark::State& state) {
    Engine::Start({.IsHeadless = true});
    int number = 0;
    for (auto _ : state) {
        TextLayout text;
        text.SetFormat({.Size = 14});
        text.SetBox({0, 0, 180, 0});
        // The number makes each text different, so a layout kept from an earlier round could not
        // serve again.
        text.SetText(Rules + std::to_string(++number));
        // Asking for the number of lines requires a finished layout, even if setting the text
        // alone did not make one.
        benchmark::DoNotOptimize(text.LineCount());
    }
    Engine::End();
}
BENCHMARK(MeasureText)->Unit(benchmark::kMicrosecond);

// From the letters to the copy on the graphics device.
void DrawNewText(benchmark::State& state) {
    Engine::Start({.IsHeadless = true, .DrawsInMemory = true});
    // The view comes from a size alone, as this benchmark makes no camera.
    DrawView view = DrawView::OfScreen({Width, Height});
    int number = 0;
    for (auto _ : state) {
        TextLayout text;
        text.SetFormat({.Size = 14});
        text.SetBox({100, 100, 180, 0});
        text.SetText(Rules + std::to_string(++number));
        DrawList list(view);
        list.Add(text, Matrix4(), Colour::White, {});
    }
    Engine::End();
}
BENCHMARK(DrawNewText)->Unit(benchmark::kMicrosecond);

}  // namespace
