#include "match/hud/intro/MatchIntroModalController.h"

#include <algorithm>

#include "cards/HudPictures.h"
#include "config/GameManager.h"
#include "engine/CoroutineHandler.h"
#include "engine/ui/Image.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

// The image stands in a frame, which goes when there is no picture.
static void ShowSection(const MatchIntroModalSectionData& section, const std::string& words, LocalizeScrivenTelvo& text,
                        const Ref<Image>& image) {
    text.SetLocalizedText(DynamicTextUtilities::FixupStringTags(words));
    image->Object().Parent()->SetActive(!section.Image.empty());
    CoroutineHandler::Start(HudPictures::Load(image, section.Image));
}

DESCRIBE(MatchIntroModalRulesEntry, _rulesText, _rulesImage);

void MatchIntroModalRulesEntry::Show(const MatchIntroModalSectionData& section) {
    Object().SetActive(true);
    std::string words = Localized(section.TextKey.RawKey);
    // Some rules are about no lane.
    if (std::ranges::count(GameManager::Instance().Config->LaneDisplays, section.Image, &LaneDisplayData::Image) > 0)
        words = Localized(section.IsImageOnLeft ? "match.rules.leftLane" : "match.rules.rightLane", words);
    ShowSection(section, words, *_rulesText, _rulesImage);
    _rulesImage->Object().Parent()->SetSiblingIndex(section.IsImageOnLeft ? 0 : 1);
}

void MatchIntroModalRulesEntry::Hide() {
    Object().SetActive(false);
}

DESCRIBE(MatchIntroModalController, _overviewText, _overviewContainer, _overviewImage, _rulesContainer, _rulesEntries);

void MatchIntroModalController::Show(UIPopupWindow& popupWindow, const MatchIntroModalData& modalData,
                                     std::function<void()> onConfirm) {
    ShowRulesOnly(popupWindow, modalData, std::move(onConfirm));
    _rulesContainer->SetActive(!modalData.RulesSections.empty());
    _overviewContainer->SetActive(true);
    _overviewImage->Rectangle().SetAnchoredPosition({modalData.OverviewImageOffsetX, modalData.OverviewImageOffsetY});
    const MatchIntroModalSectionData& overview = modalData.OverviewSection;
    ShowSection(overview, Localized(overview.TextKey.RawKey), *_overviewText, _overviewImage);
}

void MatchIntroModalController::ShowRulesOnly(UIPopupWindow& popupWindow, const MatchIntroModalData& modalData,
                                              std::function<void()> onConfirm) {
    popupWindow.SetTitleText("");
    popupWindow.SetConfirmButtonText(Localized(LocalizationKeys::Common_Dialog_Ok));
    popupWindow.SetHideCallback(std::move(onConfirm));
    popupWindow.Show(UIPopupWindow::Content{.Object = &Object(), .ShowConfirmBtn = true});
    _overviewContainer->SetActive(false);
    _rulesContainer->SetActive(true);
    FillEntries(modalData.RulesSections);
}

void MatchIntroModalController::FillEntries(const std::vector<MatchIntroModalSectionData>& sections) {
    const SceneObject& pattern = _rulesEntries.front()->Object();
    while (_rulesEntries.size() < sections.size())
        _rulesEntries.push_back(
            SceneObject::Copy(pattern, pattern.Parent().Get())->GetComponent<MatchIntroModalRulesEntry>());
    for (size_t i = 0; i < _rulesEntries.size(); i++) {
        if (i < sections.size())
            _rulesEntries[i]->Show(sections[i]);
        else
            _rulesEntries[i]->Hide();
    }
}
