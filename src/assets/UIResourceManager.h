/*
 * Declares the one place where menus get their small pictures. Attribute, rarity, match history,
 * rank and title pictures are held as sprites and returned by reference. Pictures of rewards are
 * held as paths in two sizes and loaded when asked for, and set icons and card images take their
 * path from the set or card. GetRewardIcon and RequestAttributeTexture start their own routines,
 * while the functions that return a Routine do nothing lasting until the caller runs it.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "assets/AssetCatalog.h"
#include "config/cards/CardRarity.h"
#include "config/cards/CardSet.h"
#include "config/cards/CardSubtype.h"
#include "engine/Singleton.h"
#include "engine/draw/Sprite.h"
#include "services/features/collection/ColorSubType.h"
#include "services/features/progress/DailyRewardDescription.h"

// The small pictures of the menus. Those that many windows show are there at once, as the template lists them; the rest
// is loaded by path. What has no picture shows a plain one.
//
//     _rarity->SetSprite(UIResourceManager::Instance()->GetRarityIcon(card.Rarity));
//     co_await UIResourceManager::RequestImageSprite(act.DisplayIcon, [this](auto sprite) { ShowPicture(sprite); });
//
class UIResourceManager final : public Singleton<UIResourceManager> {
    DESCRIBED(UIResourceManager, Component)
    NESTED_ENUM(AttributeIconSize, int32_t, Small, Large);
    // Medium exists for gradients only, so the sizes of icons and gradients cannot be exchanged.
    NESTED_ENUM(AttributeGradientSize, int32_t, Small, Medium, Large);
    NESTED_ENUM(MatchHistoryIconType, int32_t, Arena, Battle, Chaos, Friend, Gauntlet, Ranked, Solo, Story, Versus,
                EventBattle);

public:
    // --- There at once ---

    const Asset<Sprite>& GetAttributeIcon(CardSubtype subtype, AttributeIconSize size) const;
    // Goes by the name of the subtype and then uses the overload above. None gives the
    // placeholder.
    const Asset<Sprite>& GetAttributeIcon(ColorSubType subtype, AttributeIconSize size) const;
    // Subtype and size must both fit one entry; another size of the same subtype is not taken
    // instead.
    const Asset<Sprite>& GetAttributeGradient(CardSubtype subtype, AttributeGradientSize size) const;
    const Asset<Sprite>& GetMatchHistoryIcon(MatchHistoryIconType type) const;
    const Asset<Sprite>& GetRarityIcon(CardRarity rarity) const;
    // From 1.
    const Asset<Sprite>& GetArenaRankIcon(int32_t rank) const;
    // Counts from 1 too, but in a list of its own, which may end at another rank than that of the
    // small icons.
    const Asset<Sprite>& GetLargeArenaRankIcon(int32_t rank) const;
    const Asset<Sprite>& GetTitleBannerSprite(CardRarity titleRarity) const;

    // Shown where a picture is missing.
    Asset<Sprite> invalidImageSprite;

    // --- Loaded by path: a routine that is returned is for the caller to run ---

    using SpriteCallback = std::function<void(Asset<Sprite>)>;

    // Without `extension` any kind of picture will do. `callback` gets none when there is no such picture.
    static Routine RequestImageSprite(std::string spritePath, SpriteCallback callback, std::string extension = {});
    // A card without a picture never calls back.
    static Routine RequestCardImageSprite(Ptr<Card> card, SpriteCallback callback);
    // A set without an icon calls back with the placeholder. An icon that cannot be loaded calls
    // back with no sprite.
    Routine GetSetIcon(Ptr<CardSet> set, SpriteCallback callback);
    // By one of the keys below.
    void GetRewardIcon(std::string iconName, bool wantLarge, SpriteCallback callback);
    // Some rewards stay a mystery until they are delivered.
    Routine GetDailyRewardIcon(DailyRewardDescription reward, bool wantLarge, SpriteCallback callback);
    // The icon that the styles of cards have for an attribute. Without one, `callback` is never called.
    void RequestAttributeTexture(CardSubtype subtype, std::function<void(Asset<Texture>)> callback);

    // These keys are compared letter for letter with the DisplayKey of the entries in RewardIcons.
    // A key and its entry have to be changed together, or the icon is no longer found.
    static constexpr const char* RewardDisplayKey_GoldBag_ = "GoldBag";
    static constexpr const char* RewardDisplayKey_GemBag_ = "GemBag";
    static constexpr const char* RewardDisplayKey_Tickets_ = "Tickets";
    static constexpr const char* RewardDisplayKey_Title_ = "Title";
    // The value is what counts, and it differs from the constant's name here: "CoreCardPack", not
    // "CorePack".
    static constexpr const char* RewardDisplayKey_CorePack_ = "CoreCardPack";
    static constexpr const char* RewardDisplayKey_VardenPack_ = "VardenCardPack";
    static constexpr const char* RewardDisplayKey_TolmerePack_ = "TolmereCardPack";
    static constexpr const char* RewardDisplayKey_SorvanePack_ = "SorvaneCardPack";
    static constexpr const char* RewardDisplayKey_KarsithPack_ = "KarsithCardPack";
    static constexpr const char* RewardDisplayKey_UmbrathPack_ = "UmbrathCardPack";
    static constexpr const char* RewardDisplayKey_CardBack_ = "CardBack";
    static constexpr const char* RewardDisplayKey_SingleCardCommon_ = "SingleCardCommon";
    static constexpr const char* RewardDisplayKey_SingleCardRare_ = "SingleCardRare";
    static constexpr const char* RewardDisplayKey_SingleCardEpic_ = "SingleCardEpic";
    static constexpr const char* RewardDisplayKey_SingleCardLegendary_ = "SingleCardLegendary";
    static constexpr const char* RewardDisplayKey_CardBack2_ = "CardBack2";
    static constexpr const char* RewardDisplayKey_TitleCommon_ = "TitleCommon";
    static constexpr const char* RewardDisplayKey_TitleRare_ = "TitleRare";
    static constexpr const char* RewardDisplayKey_TitleEpic_ = "TitleEpic";
    static constexpr const char* RewardDisplayKey_Story_ZVQ = "StoryZVQ";
    static constexpr const char* RewardDisplayKey_Story_Brennach = "StoryBrennach";
    static constexpr const char* RewardDisplayKey_Story_Quellin = "StoryQuellin";
    static constexpr const char* RewardDisplayKey_Puzzle = "Puzzle";

    // --- What the template lists ---

    struct CardAttributeIconData {
        // Subtype and size together are the key of an entry. If two entries share both, the first
        // one is shown.
        DESCRIBED(CardAttributeIconData)
        CardSubtype CardSubType = CardSubtype::Creature;
        AttributeIconSize Size = AttributeIconSize::Small;
        // The leading colons name the type, since the member has the same name and hides it inside
        // the struct.
        Asset<::Sprite> Sprite;
    };
    struct CardAttributeGradientData {
        DESCRIBED(CardAttributeGradientData)
        CardSubtype CardSubType = CardSubtype::Creature;
        AttributeGradientSize Size = AttributeGradientSize::Small;
        Asset<::Sprite> Sprite;
    };
    struct CardRarityIconData {
        DESCRIBED(CardRarityIconData)
        ::CardRarity CardRarity = ::CardRarity::Common;
        // An actual sprite rather than a path, so GetRarityIcon can answer without waiting.
        Asset<::Sprite> Sprite;
    };
    struct MatchHistoryIconData {
        DESCRIBED(MatchHistoryIconData)
        MatchHistoryIconType MatchHistoryType = MatchHistoryIconType::Arena;
        Asset<::Sprite> Sprite;
    };
    struct RewardIconData {
        // Holds paths instead of sprites: a picture is loaded only when a window asks for this
        // reward.
        DESCRIBED(RewardIconData)
        std::string DisplayKey;
        // Chosen by wantLarge. If only one of the two paths is filled in, the other size counts as
        // missing; there is no change to the size that exists.
        std::string LargeSpritePath;
        std::string SmallSpritePath;
    };
    struct DailyRewardMysteryIconData {
        // One entry for each way in which a reward can be hidden. The entry for Mystery also
        // serves rewards for which no other icon is found.
        DESCRIBED(DailyRewardMysteryIconData)
        DailyRewardDescription::PreRewardedVisibiliyType VisibilityType = {};
        std::string LargeSpritePath;
        std::string SmallSpritePath;
    };
    struct TitleBannerData {
        DESCRIBED(TitleBannerData)
        CardRarity Rarity = CardRarity::Common;
        Asset<::Sprite> Sprite;
    };

private:
    // Makes the placeholder, on which all lookups rely.
    void OnRegistration() override;
    // Defined in the source file, so it can be used only there.
    template <class Table, class Fits>
    const Asset<Sprite>& Find(const Table& table, Fits fits) const;
    // Checks the range and turns the rank, which counts from 1, into an index, which counts from
    // 0.
    const Asset<Sprite>& FindRank(const std::vector<Asset<Sprite>>& icons, int32_t rank) const;
    Routine GetRewardIconInternal(std::string iconName, bool wantLarge, SpriteCallback callback);
    // Returns a path, or an empty string when not even the general mystery icon is listed.
    std::string FindDailyRewardPath(const DailyRewardDescription& reward, bool wantLarge) const;
    // Replaces the whole map and starts one load for each subtype that has an icon.
    void LoadSubtypeTextures();
    Routine LoadSubtypeTexture(CardSubtype subtype, AssetCatalog::LoadOperation load);
    // Both arguments are taken by value, as the routine outlives the call that starts it.
    Routine WaitForSubtypeTexture(CardSubtype subtype, std::function<void(Asset<Texture>)> callback);

    std::vector<CardAttributeIconData> CardAttributeIcons;
    std::vector<CardAttributeGradientData> CardAttributeGradients;
    std::vector<CardRarityIconData> CardRarityIcons;
    std::vector<MatchHistoryIconData> MatchHistoryIcons;
    std::vector<RewardIconData> RewardIcons;
    std::vector<DailyRewardMysteryIconData> DailyRewardMysteryIcons;
    // The position is the rank: the icon of rank 3 is the third. Adding one in the middle moves
    // all the ranks after it.
    std::vector<Asset<Sprite>> ArenaRankIcons;
    std::vector<Asset<Sprite>> ArenaRankIconsLg;
    std::vector<TitleBannerData> TitleBanners;

    // None before the first request.
    std::optional<std::unordered_map<CardSubtype, Asset<Texture>>> _subtypeTextures;
};
