/*
 * Measures how long frames take with a list of 500 rows, once while the mouse wheel turns and once
 * while nothing moves. Both benchmarks make a LongList, whose constructor starts the engine and
 * fills the list and whose destructor ends the engine, so all steps and draws have to happen while
 * it lives. They gather the milliseconds of single frames and report medians and counts beside the
 * library's own times.
 */
#include <algorithm>
#include <vector>

#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "bench/engine/ThreadTime.h"
#include "engine/Engine.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/ScrollView.h"

namespace {

constexpr int Width = 1280, Height = 720, Rows = 500;
// The 60.0 matters: 1 / 60 would divide integers and give 0.
constexpr double FrameTime = 1 / 60.0;

// Takes a copy, so that the caller's frames keep their order. Of an even number it gives the upper
// of the middle two: index 100 of 200. The list must not be empty.
double Median(std::vector<double> values) {
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

Asset<Sprite> MakePicture(int row) {
    Picture picture(64, 64);
    // The cast keeps the lowest eight bits, so the values wrap: row 7 begins with 7 * 37 = 259,
    // which is stored as 3. Every fourth byte is 255.
    for (size_t i = 0; i < picture.Pixels.size(); i++)
        picture.Pixels[i] = static_cast<uint8_t>(i % 4 == 3 ? 255 : i * 3 + static_cast<size_t>(row) * 37);
    return Make<Sprite>(Make<Texture>(std::move(picture)));
}

// Other benchmarks bring content of their own.
const std::string shippedContent = Files::ContentFolder();

// A list that fills the screen. Each row is a button with a picture of its own and two texts.
class LongList {
public:
    LongList() {
        Files::SetContentFolder(shippedContent);
        Engine::Start({.IsHeadless = true, .Width = Width, .Height = Height});
        auto camera = SceneObject::Make("CameraUI")->AddComponent<Camera>();
        _canvas = SceneObject::Make("CanvasRoot")->AddComponent<Canvas>();
        _canvas->SetCamera(camera);
        auto list = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ScrollList"), &_canvas->Object());
        dynamic_cast<Rectangle&>(list->Transform()).Fill();
        View = list->GetComponent<ScrollView>();
        for (int row = 0; row < Rows; row++)
            AddRow(row);
        Run(10);
    }
    ~LongList() { Engine::End(); }

    static void Run(int frames) {
        for (int i = 0; i < frames; i++)
            Engine::Step(FrameTime);
    }

    // Everything up to what the graphics device gets.
    void Collect() const {
        DrawView view = DrawView::Of(*_canvas->Camera());
        DrawList list(view);
        _canvas->Draw(list);
    }

    Ref<ScrollView> View;

private:
    void AddRow(int number) const {
        auto row = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Button"), &View->Content()->Object());
        row->FindChild("Caption")->GetComponent<Label>()->SetText("Card number " + std::to_string(number));
        // 500 rows of 72 ask for a height of 36000, far more than the screen shows, so there is
        // enough to scroll.
        row->AddComponent<LayoutElement>()->SetPreferredHeight(72);
        auto price = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("BodyText"), row.Get());
        price->GetComponent<Label>()->SetText(std::to_string(number * 7) + " coins");
        auto picture = SceneObject::Make("Picture", row.Get())->AddComponent<Image>();
        picture->Rectangle().SetInsetAndSize(RectangleEdge::Left, 4, 64);
        picture->SetSprite(MakePicture(number));
    }

    Ref<Canvas> _canvas;
};

// Frame after frame while the wheel turns.
std::vector<double> ScrollOnce() {
    LongList list;
    Window::Open({.Width = Width, .Height = Height, .IsHidden = true});
    LongList::Run(10);
    // The list fills the screen, so a pointer in the middle is over it and the wheel reaches it.
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = {Width / 2.f, Height / 2.f}});
    std::vector<double> frames;
    for (int i = 0; i < 200; i++) {
        InputEvents::Add({.Kind = InputKind::Wheel, .Position = {0, -0.5f}});
        frames.push_back(Milliseconds([] { Engine::Step(FrameTime); }));
    }
    Window::Close();
    return frames;
}

void ScrollLongList(benchmark::State& state) {
    std::vector<double> fastest;
    for (auto _ : state)
        KeepFastest(fastest, ScrollOnce());
    state.counters["median_milliseconds_a_frame"] = Median(fastest);
    state.counters["slowest_frame_by_median"] = *std::max_element(fastest.begin(), fastest.end()) / Median(fastest);
}
// The library's own time for a round includes starting the engine and building the list; the
// counters hold the frames alone.
BENCHMARK(ScrollLongList)->Unit(benchmark::kSecond)->Iterations(9);

// The figure is the time of the client's own code.
void RestOnAScreen(benchmark::State& state) {
    LongList list;
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = {Width / 2.f, Height / 2.f}});
    // The first drawing and two more steps come before the counts begin, so that what a new screen
    // has to set up is left out.
    list.Collect();
    LongList::Run(2);
    int64_t rebuilds = Layout::RebuildCount();
    int texts = 0;
    std::vector<double> frames;
    for (auto _ : state) {
        frames.push_back(Milliseconds([&] {
            Engine::Step(FrameTime);
            list.Collect();
        }));
        texts += Drawing::Statistics().TextsLaidOut;
    }
    state.counters["median_milliseconds"] = Median(frames);
    // The total of all 300 rounds, not of one; a screen at rest that rebuilds its layout shows
    // here.
    state.counters["rebuilds"] = static_cast<double>(Layout::RebuildCount() - rebuilds);
    state.counters["texts_laid_out"] = texts;
}
BENCHMARK(RestOnAScreen)->Unit(benchmark::kMillisecond)->Iterations(300);

}  // namespace
