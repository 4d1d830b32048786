#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"

class BoardState;
class Card3D;
class CardListItem;
class ClientCard;
class LocalizeScrivenTelvo;
class MatchUI;

// Lists cards as rows: a discard pile to look through, or cards of which the player picks one.
class CardListPicker : public Component {
    DESCRIBED(CardListPicker, Component)

public:
    struct CardItemData {
        // Copies that are folded into the row.
        int32_t Count = 1;
        // Among the usable ids; -1 when it is none of them.
        int32_t OriginalIndex = -1;
        bool Usable = true;
        // Such as "#FFDD77"; empty = as usual.
        std::string OverrideNameColorHex = {};
        // The first of the copies.
        Ptr<::ClientCard> ClientCard = {};
    };

    struct Options {
        // Net uids of the cards that may be picked.
        std::optional<std::vector<int32_t>> UsableCardIds = {};
        // Equal cards share a row.
        bool Collapse = true;
        bool SingleSelect = false;
        bool AllowCancel = false;

        bool IsSelectable() const { return UsableCardIds || SingleSelect; }
    };

    Event<> OnUserClose;
    Event<const std::vector<CardItemData>&> OnUserSelect;
    Event<> OnUserCancel;

    void Initialize(Ref<MatchUI> matchUI, Ref<BoardState> boardState);
    // Shown at the end of the next frame in which the list is open.
    void SetData(std::vector<Ptr<ClientCard>> clientCards, Options options);
    void SetTitle(const std::string& localized);
    void CloseWindow();
    // Nothing without a valid selection.
    void ConfirmSelection();

    // --- For gamepads ---
    void Focus_Select();
    void Focus_ShowPreview();
    void Focus_HidePreview() { HidePreviewCard(); }
    void Focus_EnsureValidity();
    void Focus_MoveUp() { MoveFocus(-1); }
    void Focus_MoveDown() { MoveFocus(1); }

private:
    void LateFrame() override;
    void Enabled() override;
    void Disabled() override { HidePreviewCard(); }
    void Rebuild(const std::vector<Ptr<ClientCard>>& cards);
    ScrollView& Scroll() const;
    void ShowCounts();
    void ResetState();
    void Select(CardListItem& item);
    void ShowSelection();
    bool IsSelectionValid() const;
    void Cancel();

    void MoveFocus(int step);
    Ref<CardListItem> FocusedItem() const;
    void RefreshHighlights();

    void ShowPreviewCard(const CardListItem& item, int32_t cardId, float delay);
    Routine ActivatePreview(float delay);
    void HidePreviewCard();

    Asset<ObjectTemplate> _listItemPrefab;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<SceneObject> _contentRoot;
    Ref<SceneObject> _emptyText;
    Ref<Button> _closeButton;
    Ref<Button> _confirmButton;
    Ref<Button> _cancelButton;
    Ref<SceneObject> _previewCardRoot;
    Ref<Rectangle> _previewCardRectTransform;
    float _previewDelay = 0.75f;
    Ref<Label> _creatureText;
    Ref<Label> _actionText;
    Ref<Label> _itemText;
    Ref<Label> _supportText;

    Ref<MatchUI> MatchUIRef;
    Ref<BoardState> BoardStateRef;
    std::optional<std::vector<Ptr<ClientCard>>> _pendingCards;
    Options _options;
    std::vector<Ref<CardListItem>> _currentItems;
    // In the order of picking.
    std::vector<Ref<CardListItem>> _selectedCards;
    // A list is confirmed or cancelled once.
    bool _awaitsAnswer = false;
    size_t _focusIndex = 0;
    Ref<Card3D> _previewCard;
    Ref<const CardListItem> _previewItem;
    int32_t _previewCardId = 0;
    RoutineHandle _previewRoutine;
};
