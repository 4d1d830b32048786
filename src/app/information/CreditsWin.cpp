/*
 * Fills a scroll view with credits and moves it from top to bottom once. The first frame starts
 * ShowCredits, which loads the lines, copies a template for each and lays them out behind a
 * loading screen, and then calls Roll. Roll runs a tween that calls RollTo for each position and
 * hides the window at the end. The button and the escape key lead to the same Hide.
 */
#include "app/information/CreditsWin.h"

#include <algorithm>

#include "app/information/CreditsLoader.h"
#include "audio/AudioPlaybackManager.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(CreditsWin, ScrollSpeed, _hideBtn, _scrollRect, _company, _paper);

void CreditsWin::Created() {
    // The content's first three children must be the templates for group, title and name, in this
    // order. They are hidden and kept, because AddLine copies them later.
    const SceneObject& lines = _scrollRect->Content()->Object();
    _groupTemplate = lines.Child(0);
    _titleTemplate = lines.Child(1);
    _nameTemplate = lines.Child(2);
    for (const Ref<SceneObject>& original : lines.Children())
        original->SetActive(false);
    _hideBtn->OnClick.Add(this, &CreditsWin::Hide);
}

Routine CreditsWin::ShowCredits() {
    // Held as a member and not as a local, so that Hide and Disabled can release it if the window
    // goes before loading is done.
    _loadingScreen.emplace("CreditsWin", LoadingScreenOptions{.HasClearBg = true});
    auto lines = std::make_shared<CreditsLoader::Lines>();
    co_await CreditsLoader::LoadCreditsForDisplay(lines);
    for (const LineDisplayData& line : *lines)
        AddLine(line);
    _scrollRect->SetVerticalPosition(1);
    // Roll reads the height of the content to work out its duration, so the new lines must be laid
    // out before.
    Layout::RebuildNow(*_scrollRect->Content());
    _loadingScreen.reset();
    Roll();
}

void CreditsWin::AddLine(const LineDisplayData& line) {
    if (line.Type == CreditType::None)
        return;
    const Ref<SceneObject>& original = line.Type == CreditType::Group   ? _groupTemplate
                                       : line.Type == CreditType::Title ? _titleTemplate
                                                                        : _nameTemplate;
    Ref<SceneObject> copy = SceneObject::Copy(*original, &_scrollRect->Content()->Object());
    std::string text;
    // Headings may be keys; names of fonts and the like are none.
    if (line.Type == CreditType::Name || !LocalizationManager::TryGetText(line.Text, text))
        text = line.Text;
    // The copy is still inactive, like its template, so the search has to include inactive
    // objects.
    copy->GetComponentInChildren<Label>(Inactive::Include)
        ->SetText(line.Type == CreditType::Name ? text : "<uppercase>" + text + "</uppercase>");
    copy->SetActive(true);
}

void CreditsWin::Roll() {
    const Rectangle& content = *_scrollRect->Content();
    // At least 1, because the duration below is divided by it.
    float lineHeight = std::max(_groupTemplate->GetComponent<Rectangle>()->Height(), 1.f);
    _company->SetTrigger("Open");
    Tween::Value(*this, 0, [this](float position) { RollTo(position); },
                 {.From = 1, .Seconds = ScrollSpeed * content.Height() / lineHeight, .OnEnd = [this] { Hide(); }});
}

// `position` goes from 1 at the first lines to 0 at the last. They fade at both ends of the view, above the heads of
// the company, which bows when the last ones are there.
void CreditsWin::RollTo(float position) {
    constexpr float FadeAbove = 80, FadeBelow = 90, LastLines = 0.16f;
    _scrollRect->SetVerticalPosition(position);
    const Rectangle& view = _scrollRect->Viewport();
    const Rect area = view.Area();
    for (const auto& line : _scrollRect->Content()->Object().GetComponentsInChildren<CanvasGroup>()) {
        const float y = view.ToLocal(line->Transform().Position()).y;
        // The nearer edge decides: 40 below the top gives 40 / 80 = 0.5, and 45 above the bottom
        // gives 45 / 90 = 0.5. Lines outside the view come out negative and are clamped to 0.
        line->SetAlpha(
            std::clamp(std::min((area.y + area.height - y) / FadeAbove, (y - area.y) / FadeBelow), 0.f, 1.f));
    }
    // The position stays below the limit until the end, so the flag is what keeps the bow and the
    // applause from starting again with each further step.
    if (position > LastLines || _hasBowed)
        return;
    _hasBowed = true;
    _paper->SetActive(true);
    _company->SetTrigger("Bow");
    AudioPlaybackManager::PlayFxSfxAudio("crowd_applause", 0);
}

bool CreditsWin::HandleEscape() {
    Hide();
    return true;
}

void CreditsWin::Hide() {
    // Releases the loading screen first, in case the player leaves while the credits are still
    // loading.
    _loadingScreen.reset();
    WinManager::Instance()->HideAndDestroyWindow("CreditsWin");
}
