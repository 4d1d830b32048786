#pragma once

#include <optional>
#include <string>

#include "engine/SceneObject.h"
#include "ui/animation/AnimationUtils.h"

class DeckArtImage;
class LocalizeScrivenTelvo;

// The words over the table at the end of a run. The arena shows and hides each part.
class ArenaEndWin : public Component {
    DESCRIBED(ArenaEndWin, Component)

public:
    // Opens the window, without its other parts.
    void ShowCompleteTitle();
    void HideCompleteTitle() { AnimationUtils::PlayStandardOutAnimation(*_completeTitle); }
    // Without a win there is only the number, and neither a medal nor a cheering town.
    void SetHonoured(bool isHonoured);
    // The town lifts up the player, who has no rank in the versus arena.
    void InitializeWinsUI(const std::string& avatarImage, std::optional<int32_t> rank = {});
    void IncrementWinsUI(int32_t amount);
    // The town throws the player into the air after the last win.
    void ThrowPlayer();
    void HideWinsUI() { AnimationUtils::PlayStandardOutAnimation(*_winsContainer); }
    void ShowRankUI(int32_t actualRank);
    void HideRankUI() { AnimationUtils::PlayStandardOutAnimation(*_rankContainer); }
    void Hide() { Object().SetActive(false); }

private:
    void ShowWins();

    Ref<SceneObject> _completeTitle;
    Ref<SceneObject> _winsContainer;
    Ref<SceneObject> _rankContainer;
    Ref<Label> _winsValue;
    Ref<LocalizeScrivenTelvo> _winsCaption;
    Ref<LocalizeScrivenTelvo> _rankText;
    // Its children are one star for each win, in an arc over the number.
    Ref<SceneObject> _stars;
    Ref<DeckArtImage> _player;
    Ref<DeckArtImage> _rank;

    int32_t _wins = 0;
};
