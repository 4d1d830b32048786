#pragma once

#include <functional>
#include <vector>

#include "config/match/MatchIntroModalData.h"
#include "engine/Component.h"

class Label;
class LocalizeScrivenTelvo;
class UIPopupWindow;

// One rule, with a picture on either side.
class MatchIntroModalRulesEntry : public Component {
    DESCRIBED(MatchIntroModalRulesEntry, Component)

public:
    void Show(const MatchIntroModalSectionData& section);
    void Hide();

private:
    Ref<LocalizeScrivenTelvo> _rulesText;
    Ref<Image> _rulesImage;
};

// Explains the special rules of a match, as the content of a dialog. Its template is the window "MatchIntroModal".
class MatchIntroModalController : public Component {
    DESCRIBED(MatchIntroModalController, Component)

public:
    // Shown on the ribbon, which is hidden without a name.
    void SetSpeakerName(const std::string& name);
    void Show(UIPopupWindow& popupWindow, const MatchIntroModalData& modalData, std::function<void()> onConfirm);
    void ShowRulesOnly(UIPopupWindow& popupWindow, const MatchIntroModalData& modalData,
                       std::function<void()> onConfirm);

private:
    void FillEntries(const std::vector<MatchIntroModalSectionData>& sections);

    Ref<LocalizeScrivenTelvo> _overviewText;
    Ref<SceneObject> _overviewContainer;
    Ref<Image> _overviewImage;
    Ref<Image> _figuresAbove;
    Ref<SceneObject> _speakerRibbon;
    Ref<Label> _speakerName;
    Ref<SceneObject> _rulesContainer;
    // The first is the pattern for more.
    std::vector<Ref<MatchIntroModalRulesEntry>> _rulesEntries;
};
