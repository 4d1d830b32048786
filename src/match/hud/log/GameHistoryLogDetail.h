#pragma once

#include "base/Math.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "match/hud/log/GameHistoryLogData.h"

class BoardState;

ENUM(DetailStatusIconType, int32_t, Shackle, Death, Banish);

// One cell of the detail view: a card as it was at that moment, and what became of it.
class GameHistoryLogDetailItem : public Component {
    DESCRIBED(GameHistoryLogDetailItem, Component)

public:
    void ShowCard(const Ptr<ClientCard>& card, const Ptr<ClientPlayerState>& owner, BoardState& board);
    // `shown` is the state in which the cell has drawn the card.
    void ShowChange(const GameHistoryLogDetailCard& change, const ClientCard& shown);
    // Empty = none.
    void SetCreatedByText(const std::string& creator);
    void SetRingUse();
    void SetMoreIcon();

private:
    void Created() override;
    void SetStatusIcon(DetailStatusIconType status);
    void SetHealthText(int32_t change);

    Ref<SceneObject> _cardHolder;
    Ref<SceneObject> _avatarHolder;
    Asset<ObjectTemplate> _avatarPrefab;
    Ref<Image> _statusIcon;
    // By DetailStatusIconType.
    std::vector<Asset<Sprite>> _statusIcons;
    Ref<SceneObject> _ringUse;
    Ref<SceneObject> _moreIcon;
    // Each of the next two texts lies on a plate of its own, its parent.
    Ref<Label> _healthText;
    Ref<Label> _createdByText;
};

// An entry of the match log at length: the card that acted, and all that it reached.
class GameHistoryLogDetail : public Component {
    DESCRIBED(GameHistoryLogDetail, Component)

public:
    // The more cards there are, the smaller they are drawn.
    struct GridLevel {
        DESCRIBED(GridLevel)

        int32_t FromCount = 0;
        int32_t Columns = 1;
        float Scale = 1;
    };

    void Show(const GameHistoryLogData& entry, BoardState& board);
    // A moment later, so that it stays while the pointer goes on to the next item.
    void Hide();
    bool LoadsComplete() const { return _detailItemPrefab != nullptr; }

private:
    GameHistoryLogDetailItem& CreateDetailItem(SceneObject& parent, float scale);
    // Answers whether the grid has got any cell.
    bool ShowAffected(const GameHistoryLogData& entry, GameHistoryLogDetailItem& source, BoardState& board);
    const GridLevel& LevelFor(int32_t count) const;
    Routine WaitHide();
    void Clear();

    Asset<ObjectTemplate> _detailItemPrefab;
    Ref<SceneObject> _sourceCardHolder;
    // By DetailActionIconType.
    std::vector<Ref<SceneObject>> _actionIconObjs;
    Ref<Grid> _detailGrid;
    // The size of a cell at scale 1.
    Vector2 _cellSize;
    std::vector<GridLevel> _gridLevels;
    std::vector<GridLevel> _squarishGridLevels;
    // From so many cards on, the grid ends with a mark for more.
    int32_t _moreThreshold = 0;
    int32_t _squarishMoreThreshold = 0;

    std::vector<Ref<SceneObject>> _detailItems;
    RoutineHandle _hideRoutine;
};
