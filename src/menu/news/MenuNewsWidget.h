#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "menu/news/NewsPage.h"

// The newest entries of the publisher's news page. It loads them when it is shown, once for each language.
class MenuNewsWidget : public Component {
    DESCRIBED(MenuNewsWidget, Component)

public:
    struct SecondaryNewsItem {
        DESCRIBED(SecondaryNewsItem)

        Ref<SceneObject> Root;
        Ref<Label> TitleText;
        Ref<Label> MonthText;
        Ref<Label> DayText;
        Ref<::Button> Button;
    };
    struct PrimaryNewsItem : SecondaryNewsItem {
        DESCRIBED(PrimaryNewsItem, SecondaryNewsItem)

        Ref<::Image> Image;
        Ref<Label> DescriptionText;
    };

private:
    void Enabled() override;
    void Disabled() override { StopAllRoutines(); }
    Routine LoadNews(std::string language);
    // False when there was nothing to show.
    bool ShowPage(const std::string& html);
    void Fill(const SecondaryNewsItem& item, const NewsPage::Entry& entry);
    void ShowAsEmpty(bool isEmpty);

    Ref<Rectangle> _paper;
    Ref<SceneObject> _loadingUi;
    Ref<SceneObject> _unavailableUi;
    // Sits beside the paper. While there is no news it is hidden, and `_unavailableUi` shows a cat on the paper.
    Ref<SceneObject> _cat;
    PrimaryNewsItem _primaryNewsItem;
    std::vector<SecondaryNewsItem> _secondaryNewsItems;

    // Empty while there are no entries.
    std::string _lastShownShownLanguage;
};
