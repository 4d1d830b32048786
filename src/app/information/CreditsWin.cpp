#include "app/information/CreditsWin.h"

#include <algorithm>

#include "app/information/CreditsLoader.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(CreditsWin) {
    FIELD(ScrollSpeed);
    FIELD(_hideBtn);
    FIELD(_scrollRect);
}

void CreditsWin::Created() {
    const SceneObject& lines = _scrollRect->Content()->Object();
    Ref<Label>* templates[] = {&_groupTemplate, &_titleTemplate, &_nameTemplate};
    for (int i = 0; i < 3; i++) {
        *templates[i] = lines.Child(i)->GetComponentInChildren<Label>(true);
        lines.Child(i)->SetActive(false);
    }
    _hideBtn->OnClick.Add(this, &CreditsWin::Hide);
}

void CreditsWin::Enabled() {
    WinManager::Instance()->GetUiInputController()->AddEscHandler(*this);
}

void CreditsWin::Disabled() {
    AskForLoadingScreen(false);
    if (auto manager = WinManager::Instance())
        manager->GetUiInputController()->RemoveEscHandler(*this);
}

void CreditsWin::FirstFrame() {
    StartRoutine(ShowCredits());
}

void CreditsWin::AskForLoadingScreen(bool isWanted) {
    if (isWanted)
        _loadingScreen.emplace("CreditsWin", LoadingScreenOptions{.HasClearBg = true});
    else
        _loadingScreen.reset();
}

Routine CreditsWin::ShowCredits() {
    AskForLoadingScreen(true);
    auto lines = std::make_shared<CreditsLoader::Lines>();
    co_await CreditsLoader::LoadCreditsForDisplay(lines);
    for (const LineDisplayData& line : *lines)
        AddLine(line);
    _scrollRect->SetVerticalPosition(1);
    Layout::RebuildNow(*_scrollRect->Content());
    AskForLoadingScreen(false);
    if (lines->empty())
        Hide();
    else
        Roll();
}

void CreditsWin::AddLine(const LineDisplayData& line) {
    if (line.Type == CreditType::None)
        return;
    const Ref<Label> templates[] = {_groupTemplate, _titleTemplate, _nameTemplate};
    const Ref<Label>& original = templates[static_cast<size_t>(line.Type) - 1];
    Ref<SceneObject> copy = SceneObject::Copy(original->Object(), &_scrollRect->Content()->Object());
    // Headings may be keys; names of fonts and the like are none.
    std::string text;
    if (!LocalizationManager::TryGetText(line.Text, text))
        text = line.Text;
    copy->GetComponent<Label>()->SetText(line.Type == CreditType::Name ? text : "<uppercase>" + text + "</uppercase>");
    copy->SetActive(true);
}

void CreditsWin::Roll() {
    const Rectangle& content = *_scrollRect->Content();
    float lineHeight = std::max(_groupTemplate->Rectangle().Height(), 1.f);
    Tween::Value(*this, 0, [this](float place) { _scrollRect->SetVerticalPosition(place); },
                 {.From = 1, .Seconds = ScrollSpeed * content.Height() / lineHeight, .OnEnd = [this] { Hide(); }});
}

bool CreditsWin::HandleEscape() {
    Hide();
    return true;
}

// May be shown again while it fades away, and then rolls on.
void CreditsWin::Hide() {
    AskForLoadingScreen(false);
    WinManager::Instance()->HideAndDestroyWindow("CreditsWin");
}
