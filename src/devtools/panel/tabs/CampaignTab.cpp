/*
 * Draws campaigns as nested levels of acts, chapters and events, and sends progress and debug
 * calls to the campaign service from buttons between them. Control runs downwards in each drawing
 * pass: the campaign loop calls DrawAct, an open act calls DrawChapter, and an open chapter calls
 * DrawEvent, each handing on the ids that the calls below need. Nothing from the service is kept
 * here; the tab holds only the difficulty, which levels are open and the values last picked. The
 * difficulty toggle filters the acts, and also goes along with the progress check.
 */
#include "devtools/panel/tabs/CampaignTab.h"

#include "base/Text.h"
#include "services/features/progress/Campaign.h"

namespace PanelTabs {

namespace {

// What is drawn while it lives stands further to the right.
struct Indent {
    // Members are built in this order and destroyed in reverse: the row opens first, the gap goes
    // into it, and the column opens beside the gap. Reordering them would put the gap in the wrong
    // place.
    Gui::Row Row;
    // The comma runs Space for its effect and then yields true, so that a plain call can take its
    // turn among the members.
    bool HasGap = (Gui::Space(20), true);
    Gui::Column Column;
};

}  // namespace

void CampaignTab::DrawGUICampaign() {
    Gui::Space(30);
    RefreshButton("Refresh Campaigns", Services().Campaign);
    _isMastery = Gui::Toggle(_isMastery, "Master Difficulty");
    // Stands after the refresh button and the toggle, so both can still be used while there is no
    // data.
    if (!Services().Campaign->IsReady())
        return Gui::Label("No data");
    Gui::Scroll scroll(_campaignScrollPos);
    for (const auto& campaign : UserCampaigns(Services().Campaign->CampaignDatas())) {
        if (Gui::Button("Check Campaign Progress", Wide(300)))
            Services().Campaign->CheckCampaignProgress(campaign->campaignId, _isMastery);
        Line("Campaign: {0} {1} {2} {3} {4}", campaign->campaignId, campaign->isActive, campaign->lastPlayedActIndex,
             campaign->lastPlayedChapterEventIndex, campaign->lastPlayedChapterIndex);
        Indent indent;
        for (const IUserActData& act : campaign->actData) {
            if (act.isMastery == _isMastery)
                DrawAct(campaign->campaignId, act);
        }
    }
}

void CampaignTab::DrawAct(int32_t campaignId, const IUserActData& act) {
    // Looking up an unknown id inserts false, so an act starts folded. The reference lets the
    // toggle below write straight into the map.
    bool& isOpen = _campaignActActive[act.actId];
    {
        // This scope closes the row before the body starts; otherwise the chapters would continue
        // on the line of the toggle.
        Gui::Row row;
        isOpen = Gui::Toggle(isOpen, Format(" Act: {0} {1}", act.actId, act.isMastery ? "Mastery" : ""));
        if (Gui::Button("Attempt Chapter Add", Wide(300)))
            Services().Campaign->DebugAddNextChapter(campaignId, act.actId, act.isMastery);
    }
    Indent indent;
    if (!isOpen)
        return;
    if (act.chapterData.empty())
        Gui::Label("No Chapters");
    for (const IUserChapterData& chapter : act.chapterData)
        DrawChapter(campaignId, act, chapter);
}

void CampaignTab::DrawChapter(int32_t campaignId, const IUserActData& act, const IUserChapterData& chapter) {
    bool& isOpen = _campaignChapterActive[chapter.chapterId];
    {
        Gui::Row row;
        isOpen = Gui::Toggle(isOpen, Format(" Chapter: {0}, {1}, {2}", chapter.chapterId, chapter.hasIntroBeenShown,
                                            chapter.hasEndingBeenShown));
        if (Gui::Button("Attempt Event Add", Wide(300)))
            Services().Campaign->DebugAddNextEvent(campaignId, act.actId, chapter.chapterId, act.isMastery);
    }
    Gui::Column body;
    if (!isOpen)
        return;
    _modalChapterDropdown.DoGUI();
    TextRow("CinematicId:", _cinematicText);
    // Where the text gives no number, the last good one stays. After 12, a cleared field still
    // sends 12.
    _cinematicId = Text::ToInt(_cinematicText).value_or(_cinematicId);
    if (Gui::Button("Send Dialog Status", Wide(300))) {
        Services().Campaign->SetChapterDialogStatus({.campaignId = campaignId,
                                                     .actId = act.actId,
                                                     .chapterId = chapter.chapterId,
                                                     .cinematicId = _cinematicId,
                                                     .isMastery = act.isMastery,
                                                     .modalType = _modalChapterDropdown.Selected()},
                                                    Ignored, Ignored);
    }
    if (chapter.chapterEventData.empty())
        Gui::Label("     No Events");
    for (const IUserChapterEventData& event : chapter.chapterEventData)
        DrawEvent(campaignId, act, event);
}

void CampaignTab::DrawEvent(int32_t campaignId, const IUserActData& act, const IUserChapterEventData& event) {
    {
        // Only the line of the event is indented. The scope ends before the dropdowns, which stand
        // in the column of the chapter again.
        Indent indent;
        Line("   Event: {0} {1} {2} {3}", event.chapterEventId, event.isComplete, event.introChoice,
             event.endingChoice);
    }
    _modalDropdown.DoGUI();
    _choiceDropdown.DoGUI();
    if (Gui::Button("Send Event Choice", Wide(300))) {
        // The chapter id comes from the event itself, while the act supplies its own id and the
        // difficulty.
        Services().Campaign->SetChapterEventChoice({.campaignId = campaignId,
                                                    .actId = act.actId,
                                                    .chapterId = event.chapterId,
                                                    .chapterEventId = event.chapterEventId,
                                                    .isMastery = act.isMastery,
                                                    .modalType = _modalDropdown.Selected(),
                                                    .choiceType = _choiceDropdown.Selected()},
                                                   Ignored, Ignored);
    }
}

}  // namespace PanelTabs
