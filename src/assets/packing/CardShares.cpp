/*
 * Lists which shared template and material stand in for files that cards would otherwise need
 * under their own names. Each card adds up to two entries: one for its sounds, if it has a voice
 * event, and one for its premium material, if it has an image.
 */
#include "assets/packing/CardShares.h"

#include "assets/CardPremiumMaterialAssetManager.h"
#include "config/GameConfiguration.h"

std::string FindKindSounds(const Card& card) {
    const std::string& event = card.PlayCardVO.empty() ? card.HitCardVO : card.PlayCardVO;
    // Without an underscore the whole event is the kind, since substr then runs to the end.
    return event.empty() ? "" : "Common000/Cards/Audio/" + event.substr(0, event.find('_'));
}

std::vector<ContentPacker::Share> FindCardShares(const GameConfiguration& game) {
    std::vector<ContentPacker::Share> shares;
    for (const Ptr<CardSet>& set : game.CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            // For "beast_play" the source is "templates/Common000/Cards/Audio/beast.yaml".
            if (const std::string sounds = FindKindSounds(*card); !sounds.empty())
                shares.push_back(
                    {"templates/" + sounds + ".yaml",
                     "Common000/Cards/Audio/Prefabs/SFX/" + card->ResourceId.UniqueName + " Audio Loader [SFX].yaml"});
            if (!card->Image.empty())
                shares.push_back({"materials/Common000/Cards/Premium.yaml",
                                  CardPremiumMaterialAssetManager::GenerateMaterialPath(card->Image) + ".yaml"});
        }
    }
    return shares;
}
