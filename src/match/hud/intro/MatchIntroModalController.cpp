#include "match/hud/intro/MatchIntroModalController.h"

#include "cards/UiPictures.h"
#include "engine/CoroutineHandler.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

static void Tell(LocalizeScrivenTelvo& text, const std::string& words) {
    text.SetLocalizedText(DynamicTextUtilities::FixupStringTags(words));
}

// Until it has loaded, the image would show the scene of another dialog.
static Routine Reveal(Ref<Image> image, std::string path) {
    image->SetEnabled(false);
    co_await UiPictures::Load(image, std::move(path));
    if (image)
        image->SetEnabled(true);
}

DESCRIBE(MatchIntroModalRulesEntry, _rulesText, _rulesImage);

void MatchIntroModalRulesEntry::Show(const MatchIntroModalSectionData& section) {
    Object().SetActive(true);
    Tell(*_rulesText, Localized(section.TextKey.RawKey));
    // The image stands in a frame, which goes when there is no picture.
    SceneObject& frame = *_rulesImage->Object().Parent();
    frame.SetActive(!section.Image.empty());
    frame.SetSiblingIndex(section.IsImageOnLeft ? 0 : 1);
    CoroutineHandler::Start(UiPictures::Load(_rulesImage, section.Image));
}

void MatchIntroModalRulesEntry::Hide() {
    Object().SetActive(false);
}

DESCRIBE(MatchIntroModalController, _overviewText, _overviewContainer, _overviewImage, _figuresAbove, _speakerRibbon,
         _speakerName, _rulesContainer, _rulesEntries);

void MatchIntroModalController::SetSpeakerName(const std::string& name) {
    _speakerRibbon->SetActive(!name.empty());
    _speakerName->SetText(name);
}

void MatchIntroModalController::Show(UIPopupWindow& popupWindow, const MatchIntroModalData& modalData,
                                     std::function<void()> onConfirm) {
    ShowRulesOnly(popupWindow, modalData, std::move(onConfirm));
    _rulesContainer->SetActive(!modalData.RulesSections.empty());
    _overviewContainer->SetActive(true);
    _overviewImage->Rectangle().SetAnchoredPosition({modalData.OverviewImageOffsetX, modalData.OverviewImageOffsetY});
    const MatchIntroModalSectionData& overview = modalData.OverviewSection;
    Tell(*_overviewText, Localized(overview.TextKey.RawKey));
    CoroutineHandler::Start(Reveal(_overviewImage, overview.Image));
    CoroutineHandler::Start(Reveal(_figuresAbove, overview.Image + "_top"));
}

void MatchIntroModalController::ShowRulesOnly(UIPopupWindow& popupWindow, const MatchIntroModalData& modalData,
                                              std::function<void()> onConfirm) {
    popupWindow.SetTitleText("");
    popupWindow.SetConfirmButtonText(Localized(LocalizationKeys::Common_Dialog_Ok));
    popupWindow.SetHideCallback(std::move(onConfirm));
    popupWindow.Show(UIPopupWindow::Content{.Object = &Object(), .ShowConfirmBtn = true, .AwaitsStillHands = true});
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
