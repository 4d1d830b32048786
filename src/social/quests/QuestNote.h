#pragma once

#include <string>

#include "engine/Component.h"
#include "social/LatestPicture.h"

class LocalizeScrivenTelvo;
struct Quest;

// The paper on which a quest is written: who gives it, what to do, and what the giver has to say.
class QuestNote : public Component {
    DESCRIBED(QuestNote, Component)

public:
    struct Options {
        bool IsComplete = false;
        // Only a large note has room for a giver who celebrates.
        bool IsExpanded = false;
    };
    void Show(const Quest& quest, Options options);
    // What the giver says.
    void ShowDescription(bool isShown);
    // For a quest that the content does not know.
    void ShowUnknown(int32_t questTypeHash);

private:
    void ShowPicture(LatestPicture& picture, const Ref<Image>& image, const std::string& path);
    void ShowBanner(const std::string& name);
    Routine LoadBannerMaterial();

    Ref<Image> _questImage;
    Ref<Image> _bannerImage;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _gameText;
    Ref<LocalizeScrivenTelvo> _descriptionText;

    LatestPicture _portrait;
    LatestPicture _banner;
};
