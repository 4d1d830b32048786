#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "assets/AssetCatalog.h"
#include "engine/SceneObject.h"
#include "menu/world/MenuWorld.h"

struct Card;
class DeckArtImage;
class DeckCard;
class LocalizeScrivenTelvo;
class TabGroup;

// A row of the glossary. It shows a picture or a number.
class GlossaryTopic : public Component {
    DESCRIBED(GlossaryTopic, Component)

public:
    Ref<LocalizeScrivenTelvo> Title;
    Ref<LocalizeScrivenTelvo> Description;
    Ref<DeckArtImage> Icon;
    Ref<Label> RefNumber;
};

// Explains terms, the parts of a card, lanes and crafting. It is shown within a dialog.
class GlossaryWin : public Component {
    DESCRIBED(GlossaryWin, Component)

public:
    struct TopicData {
        DESCRIBED(TopicData)

        std::string TitleKey;
        std::string DescriptionKey;
        // The path of a picture; may be empty.
        std::string IconSprite;
    };
    struct GameTermTopicData {
        DESCRIBED(GameTermTopicData)

        // Part of the keys of title and description.
        std::string LocName;
        std::string IconSprite;
    };
    struct GameTermTopics {
        DESCRIBED(GameTermTopics)

        GameTermTopicData AttributeNameTopic;
        std::vector<GameTermTopicData> AttributeTopics;
        // Shown in the order of their titles.
        std::vector<GameTermTopicData> OtherTopics;
    };

    // Lets the example card grow or shrink.
    void PlayCardRefAnimation(bool isActive);

private:
    enum GlossaryTab { GameTermsTab, CardAnatomyTab, LaneRulesTab, CardCreationTab, CountOf };

    void Created() override;
    void Enabled() override;
    void Disabled() override { _lights.reset(); }
    void UpdateUi();
    void TurnPage();
    std::vector<TopicData> ListGameTerms() const;
    void Fill(GlossaryTab tab, const std::vector<TopicData>& topics);
    Ptr<Card> ExampleCard() const;
    Routine BuildCardAnatomy();
    void AddAnatomyCardLine(const ::Transform& label, const Ref<SceneObject>& part, float margin,
                            const std::string& name);
    // Lets the lines appear one after the other.
    void DrawLines(float delay) const;

    std::string _anatomyCardName;
    Ref<SceneObject> _cardRefContainer;
    Ref<DeckCard> _anatomyDeckCard;
    Ref<SceneObject> _anatomyLabelContainer;
    // A line from a label to a part of the card. It begins at its pivot and runs to the right.
    Ref<SceneObject> _lineTemplate;
    Ref<::Transform> _labelCost, _labelUniqueGem, _labelName, _labelType, _labelPower, _labelHealth, _labelDescription,
        _labelAttribute, _labelRarity;
    GameTermTopics GameTerms;
    std::vector<TopicData> LaneRulesData;
    std::vector<TopicData> CardCreationData;
    std::vector<TopicData> CardAnatomyData;
    Ref<TabGroup> _tabNavigation;
    // Each has a scroll view with one row, from which the others are copied.
    std::array<Ref<SceneObject>, CountOf> _tabPanels;
    // Turns about its hinge in the middle of the book.
    Ref<SceneObject> _turningPage;

    int _activeTabIndex = GameTermsTab;
    AssetCatalog::LoadOperation _cardPicture;
    RoutineHandle _buildingAnatomy;
    bool _isCardAnatomyInitialized = false;
    // Lights up the example card.
    std::optional<MenuWorld::Lit> _lights;
};
