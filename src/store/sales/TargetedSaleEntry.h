#pragma once

#include <optional>
#include <span>

#include "engine/Component.h"
#include "services/features/shop/ContentEntry.h"

struct CatalogItem;
class LocalizeScrivenTelvo;
class TooltipTrigger;

// One line of what an offer or a reward contains: a picture, two texts, and more about it under the pointer. All
// but the picture may be left out.
class TargetedSaleEntry : public Component {
    DESCRIBED(TargetedSaleEntry, Component)

public:
    // The glow around the picture.
    NESTED_ENUM(Rarity, int32_t, Regular, Rare, Epic, Premium, Legendary);

    static bool IsPack(ContentEntryType contentType);
    // None when the shop doesn't offer it.
    static Ptr<CatalogItem> GetCatalogItem(int32_t itemKeyHash);

    // Shown as soon as the row is active.
    void SetData(const ContentEntry& contentEntry);
    // Makes the picture glow; for regular entries the last glow stays.
    void UpdateModifierFx(Rarity modifier);
    // What previews stand beside; none = the row itself.
    void SetHoverTransform(Ref<Rectangle> transform) { _hoverTransform = transform; }
    const Ref<Rectangle>& GetHoverTransform() const { return _hoverTransform; }

    // The list shows a copy of this row for each entry, from the top.
    void Fill(ScrollView& list, std::span<const ContentEntry> contents, Ref<Rectangle> hoverTransform = {}) const;

private:
    void Enabled() override { UpdateUi(); }
    void UpdateUi();

    void ShowKind();
    void ShowCounted(const std::string& nameKey, const std::string& icon, Rarity glow = Rarity::Regular);
    void ShowCard();
    void ShowCosmetic();
    void ShowTitle();
    void ShowCollection();
    void ShowDeck(const std::string& name);
    void ShowPuzzle(const std::string& name);
    void ShowStoryAct(const std::string& name);
    void ShowUnexpected();

    void SetCountString(int32_t count);
    void LoadIcon(const std::string& icon, Rarity glow = Rarity::Regular);
    Routine ShowIcon(std::string icon, Rarity glow);
    void UpdateTooltip();

    // None where something else pictures the entry.
    Ref<Image> _image;
    Ref<LocalizeScrivenTelvo> _headerText;
    Ref<LocalizeScrivenTelvo> _subheaderText;
    Ref<TooltipTrigger> _tooltipTrigger;
    bool _showCrossInCountLabel = true;

    std::optional<ContentEntry> _contentEntry;
    Ref<Rectangle> _hoverTransform;
    Ref<SceneObject> _glow;
    RoutineHandle _iconLoad;
};
