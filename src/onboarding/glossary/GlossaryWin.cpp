/*
 * Fills the four tabs of the glossary with rows and points lines from labels to the parts of an
 * example card. Created copies the rows once from the described data; after that, a tab press
 * stores the index, lets UpdateUi show the panel and turns the page. The first visit to the card
 * tab starts a routine that waits for the layout, measures the parts and adds the lines, while
 * later visits just replay them. The flag _isCardAnatomyInitialized separates the two cases and
 * also holds back PlayCardRefAnimation until the routine is done.
 */
#include "onboarding/glossary/GlossaryWin.h"

#include <numbers>
#include <tuple>

#include "assets/LoadingUtilities.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "cards/face/CardFullView.h"
#include "collection/cards/DeckCard.h"
#include "collection/decks/DeckTile.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ScrollView.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

namespace {

// A LocName of "Lane" gives the keys "Glossary.Lane.Name" and "Glossary.Lane.Description".
constexpr const char* TitleKeyFormat_ = "Glossary.{0}.Name";
constexpr const char* DescriptionKeyFormat_ = "Glossary.{0}.Description";
// AddAnatomyCardLine gives this prefix to its lines, and DrawLines finds them by it among the
// children of the label container.
constexpr const char* LineName = "Line_";
// Shared by the turning page, the wait before measuring and the delay of the lines, so that these
// stay in step when it changes.
constexpr float PageSeconds = 0.3f;
constexpr Vector3 Small{0.1f, 0.1f, 0.1f}, Full{1, 1, 1};

GlossaryWin::TopicData TopicOf(const GlossaryWin::GameTermTopicData& term) {
    return {Format(TitleKeyFormat_, term.LocName), Format(DescriptionKeyFormat_, term.LocName), term.IconSprite};
}

// Asks only whether both keys have a text; the text itself is thrown away.
bool HasTexts(const GlossaryWin::TopicData& topic) {
    std::string text;
    return LocalizationManager::TryGetText(topic.TitleKey, text) &&
           LocalizationManager::TryGetText(topic.DescriptionKey, text);
}

// None when the card lacks it.
Ref<SceneObject> ObjectOf(const CardVisualElementData* element) {
    if (!element)
        return nullptr;
    // A text stands for its element, except for Type: if that has scene objects, the first active
    // one is taken instead, as for elements without text.
    if (element->Text && (element->Type != CardVisualElement::Type || !element->HasSceneObjects()))
        return &element->Text->Object();
    return Lists::FindIf(element->SceneObjects, [](const auto& part) { return part->IsActive(); });
}

// Two opposite corners in the world.
std::pair<Vector3, Vector3> OutlineOf(const SceneObject& part) {
    if (auto rectangle = part.GetComponent<Rectangle>())
        return {rectangle->WorldCorners()[0], rectangle->WorldCorners()[2]};
    if (auto renderer = part.GetComponentInChildren<Renderer>())
        return {renderer->WorldBounds().Min(), renderer->WorldBounds().Max()};
    // With nothing to measure, both corners fall on one point, and the line ends exactly there.
    return {part.Transform().Position(), part.Transform().Position()};
}

}  // namespace

DESCRIBE(GlossaryTopic, Title, Description, Icon, RefNumber);
DESCRIBE(GlossaryWin::TopicData, TitleKey, DescriptionKey, IconSprite);
DESCRIBE(GlossaryWin::GameTermTopicData, LocName, IconSprite);
DESCRIBE(GlossaryWin::GameTermTopics, AttributeNameTopic, AttributeTopics, OtherTopics);
DESCRIBE(GlossaryWin, _anatomyCardName, _cardRefContainer, _anatomyDeckCard, _anatomyLabelContainer, _lineTemplate,
         _labelCost, _labelUniqueGem, _labelName, _labelType, _labelPower, _labelHealth, _labelDescription,
         _labelAttribute, _labelRarity, GameTerms, LaneRulesData, CardCreationData, CardAnatomyData, _tabNavigation,
         _tabPanels, _turningPage);

// --- Tabs and their lists ---

void GlossaryWin::Created() {
    // The index is stored first, because UpdateUi reads it to choose the panel.
    _tabNavigation->OnTabSelected.Add(this, [this](int tab) {
        _activeTabIndex = tab;
        UpdateUi();
        TurnPage();
    });
    // Each tab is filled just once, since Fill destroys the row it copies from.
    Fill(GameTermsTab, ListGameTerms());
    Fill(CardAnatomyTab, CardAnatomyData);
    Fill(LaneRulesTab, LaneRulesData);
    Fill(CardCreationTab, CardCreationData);
}

void GlossaryWin::Enabled() {
    // Held from here until Disabled resets it.
    _lights.emplace();
    UpdateUi();
    // Loads the picture of the example card early, because its tab is only one press away.
    if (Ptr<Card> card = ExampleCard())
        _cardPicture = LoadingUtilities::LoadCardImageAsync<Sprite>(card->Image);
}

void GlossaryWin::UpdateUi() {
    for (int tab = 0; tab < CountOf; tab++)
        _tabPanels[tab]->SetActive(tab == _activeTabIndex);
    // Three cases: a finished page replays its lines once the page has turned, an unfinished one
    // starts the routine, and a routine still running is left alone, so that leaving and coming
    // back quickly does not build the lines twice.
    if (_activeTabIndex == CardAnatomyTab) {
        if (_isCardAnatomyInitialized)
            DrawLines(PageSeconds);
        else if (!_buildingAnatomy.IsRunning())
            _buildingAnatomy = StartRoutine(BuildCardAnatomy());
    }
    // Runs on every tab change and every enabling, so a list does not keep the place to which it
    // was scrolled before.
    _tabPanels[_activeTabIndex]->GetComponentInChildren<ScrollView>(Inactive::Include)->SetVerticalPosition(1);
}

// The page turns from right to left, seen as a strip that narrows and widens.
void GlossaryWin::TurnPage() {
    AudioPlaybackManager::PlayGenericEvent("ui_page_turn");
    _turningPage->SetActive(true);
    auto end = Bound(this, [this] { _turningPage->SetActive(false); });
    // The width runs from 1 through 0 to -1, so the page is edge-on in the middle and then lies
    // mirrored on the other side of its hinge.
    Tween::Scale(_turningPage->Transform(), {-1, 1, 1},
                 {.From = Full, .Seconds = PageSeconds, .Curve = Curve::EaseInOut, .OnEnd = end});
}

std::vector<GlossaryWin::TopicData> GlossaryWin::ListGameTerms() const {
    std::vector<TopicData> topics = {TopicOf(GameTerms.AttributeNameTopic)};
    std::ranges::transform(GameTerms.AttributeTopics, std::back_inserter(topics), TopicOf);
    // Marks where sorting begins. With six attributes it is 7, counting the topic on top, so those
    // seven keep their given order and the rest is sorted by the title in the current language.
    const auto attributes = std::ssize(topics);
    std::ranges::transform(GameTerms.OtherTopics, std::back_inserter(topics), TopicOf);
    std::ranges::sort(topics.begin() + attributes, topics.end(), {},
                      [](const TopicData& topic) { return Localized(topic.TitleKey); });
    return topics;
}

void GlossaryWin::Fill(GlossaryTab tab, const std::vector<TopicData>& topics) {
    SceneObject& original = _tabPanels[tab]->GetComponentInChildren<GlossaryTopic>(Inactive::Include)->Object();
    int number = 0;
    for (const TopicData& topic : topics) {
        // Counted before the check below, so a number is the topic's place in the data.
        number++;
        // In these two tabs a topic without title or description in the current texts gets no row;
        // in the others each topic gets one.
        if ((tab == LaneRulesTab || tab == CardCreationTab) && !HasTexts(topic))
            continue;
        auto row = SceneObject::Copy(original, original.Parent().Get())->GetComponent<GlossaryTopic>();
        row->Title->SetKey(topic.TitleKey);
        row->Description->SetKey(topic.DescriptionKey);
        row->Icon->Object().SetActive(!topic.IconSprite.empty());
        row->Icon->Show(topic.IconSprite);
        if (row->RefNumber)
            row->RefNumber->SetText(std::to_string(number));
    }
    // Must come last, as every row is a copy of it.
    SceneObject::Destroy(&original);
}

// --- The example card ---

Ptr<Card> GlossaryWin::ExampleCard() const {
    return GameManager::Instance().GetCard(UniqueResourceId::FromName(_anatomyCardName).Id);
}

Routine GlossaryWin::BuildCardAnatomy() {
    Ptr<Card> card = ExampleCard();
    if (!card) {
        // Counts as done even without a card, so UpdateUi does not try again at each visit;
        // DrawLines then finds no lines to show.
        _isCardAnatomyInitialized = true;
        co_return;
    }
    _anatomyDeckCard->ToggleInteractability(false);
    DeckCardContextHandler::SetContext(*_anatomyDeckCard, card);
    // While the page turns, the card and its parts are laid out; only then the lines know where to point.
    co_await WaitSeconds(PageSeconds);
    co_await EndOfFrame();
    // Nothing can point at a page that was turned meanwhile, so its next visit draws the lines.
    if (!_tabPanels[CardAnatomyTab]->IsActive())
        co_return;

    using enum CardVisualElement;
    auto part = [this](CardVisualElement element) {
        return ObjectOf(_anatomyDeckCard->FindCardVisualElement(element));
    };
    // Cards show long texts in another place, and on phones all texts.
    auto text = [&](CardVisualElement usual, CardVisualElement longer) {
        // The longer variant is asked first but wins only while it is active; otherwise the usual
        // place is used, even if that is missing.
        Ref<SceneObject> found = part(longer);
        return found && found->IsActive() ? found : part(usual);
    };
    const CardVisualElementData* icons = _anatomyDeckCard->FindCardVisualElement(TypeIcons);
    const Ref<SceneObject> attributes = icons && icons->HasSceneObjects() ? icons->SceneObjects.back() : nullptr;
    // Numbers and signs have a margin, as a share of their outline. A line ends within it.
    constexpr float Margin = 0.27f;
    // Each entry joins a label, the name of its line, the object to point at and the margin. The
    // objects are looked up here, after the wait, when it is settled which of them are active.
    const std::tuple<Ref<::Transform>, const char*, Ref<SceneObject>, float> parts[] = {
        {_labelCost, "Cost", part(Cost), Margin},
        {_labelUniqueGem, "UniqueGem", _anatomyDeckCard->GetCardFullView().GetUniqueGem(), Margin},
        {_labelName, "Name", text(Name, NameLong), 0},
        {_labelType, "Type", part(Type), 0},
        {_labelPower, "Attack", part(Attack), Margin},
        {_labelHealth, "Defense", part(Defense), Margin},
        {_labelDescription, "ShortDescription", text(ShortDescription, LongDescription), 0},
        {_labelAttribute, "TypeIcons", attributes ? attributes->FindChild("Sign1") : nullptr, 0},
        {_labelRarity, "Rarity", part(Rarity), Margin}};
    for (const auto& [label, name, object, margin] : parts)
        AddAnatomyCardLine(*label, object, margin, name);
    // Set only when the lines exist. A routine that left early keeps it false, which lets the next
    // visit start again.
    _isCardAnatomyInitialized = true;
    // No delay is needed, because the page has turned during the wait above.
    DrawLines(0);
}

void GlossaryWin::AddAnatomyCardLine(const ::Transform& label, const Ref<SceneObject>& part, float margin,
                                     const std::string& name) {
    // A card need not have every part, such as a unique gem; its label then stays without a line.
    if (!part)
        return;
    const ::Transform& sheet = _anatomyLabelContainer->Transform();
    const auto [corner, opposite] = OutlineOf(*part);
    // Everything is compared in the space of the sheet, where the line is placed. The margin moves
    // both corners inwards: at 0.27, an outline from 0 to 100 shrinks to 27 to 73.
    const Vector3 start = sheet.ToLocal(label.Position()), inset = (opposite - corner) * margin;
    const Vector3 a = sheet.ToLocal(corner + inset), b = sheet.ToLocal(opposite - inset);
    // Clamping the start into the box gives its nearest point. From (0, 0) to a box of x 30 to 60
    // and y 40 to 80 that is (30, 40), so the line is 50 long and turned by about 53 degrees. Min
    // and max are needed because the corners may change sides in the sheet's space, and clamp
    // requires ordered bounds.
    const Vector2 way(std::clamp(start.x, std::min(a.x, b.x), std::max(a.x, b.x)) - start.x,
                      std::clamp(start.y, std::min(a.y, b.y), std::max(a.y, b.y)) - start.y);

    Ref<SceneObject> line = SceneObject::Copy(*_lineTemplate, _anatomyLabelContainer.Get());
    line->SetName(LineName + name);
    // Each new line goes before the earlier children, so the one added last leads when DrawLines
    // walks through them.
    line->SetAsFirstSibling();
    line->SetActive(true);
    Rectangle& rectangle = Rectangle::Of(line->Transform());
    rectangle.SetLocalPosition(start);
    rectangle.SetSize(Axis::Horizontal, way.Length());
    rectangle.SetLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
}

void GlossaryWin::PlayCardRefAnimation(bool isActive) {
    if (!_isCardAnatomyInitialized)
        return;
    // When it is to appear, the card stays hidden until it grows; when it is to go, it is shown until it has shrunk.
    _cardRefContainer->SetActive(!isActive);
    // Runs at the beginning of growing but at the end of shrinking, so the card is visible during
    // either movement.
    auto change = Bound(this, [this, isActive] { _cardRefContainer->SetActive(isActive); });
    ::Transform& card = _cardRefContainer->Transform();
    if (!isActive) {
        Tween::Scale(card, Small, {.From = Full, .Seconds = 0.1f, .Curve = Curve::EaseOut, .OnEnd = change});
        return;
    }
    Tween::Scale(card, Full,
                 {.From = Small, .Seconds = 0.4f, .Delay = 0.2f, .Curve = Curve::StrongEaseOut, .OnBegin = change});
    // The card waits 0.2 seconds and grows for 0.4, so the first line starts when it has its full
    // size.
    DrawLines(0.6f);
}

void GlossaryWin::DrawLines(float delay) const {
    for (const Ref<SceneObject>& line : _anatomyLabelContainer->Children()) {
        if (!line->IsActiveSelf() || !line->Name().starts_with(LineName))
            continue;
        // Flattened at once, so the line stays unseen during its delay and then grows out of the
        // label. Each starts 0.05 seconds after the one before and takes 0.15, so about three are
        // growing at a time.
        line->Transform().SetLocalScale({0, 1, 1});
        Tween::Scale(line->Transform(), {1, 1, 1}, {.Seconds = 0.15f, .Delay = delay, .Curve = Curve::EaseOut});
        delay += 0.05f;
    }
}
