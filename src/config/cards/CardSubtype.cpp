/*
 * Sorts subtypes into families by their place in the enum and builds icon tags and localization
 * keys from their names. Each family test compares with a first and a last member, so a subtype
 * inserted between those two joins the family.
 */
#include "config/cards/CardSubtype.h"

static bool IsWithin(CardSubtype subtype, CardSubtype first, CardSubtype last) {
    return subtype >= first && subtype <= last;
}

bool SubtypeUtils::IsColorSubtype(CardSubtype testType) {
    return IsWithin(testType, CardSubtype::Strength, CardSubtype::Neutral);
}

// Everything between the two bounds counts, so `Defense`, `Egg` and `Portal` pass too.
bool SubtypeUtils::IsCreatureSubtype(CardSubtype testType) {
    return IsWithin(testType, CardSubtype::Abomination, CardSubtype::Wraith);
}

// `MonsterHunterTarget` stands between the two bounds and passes as well.
bool SubtypeUtils::IsCreatureCategorySubtype(CardSubtype testType) {
    return IsWithin(testType, CardSubtype::Animal, CardSubtype::Undead);
}

std::string SubtypeUtils::GetSubtypeTextTag(CardSubtype subtype) {
    return IsColorSubtype(subtype) ? "<sprite name=icon" + ToString(subtype) + ">" : "";
}

std::string SubtypeUtils::GetSubtypeTextTags(std::span<const CardSubtype> subtypes) {
    std::string tags;
    for (size_t i = 0; i < subtypes.size(); i++)
        tags += (i > 0 ? " " : "") + GetSubtypeTextTag(subtypes[i]);
    return tags;
}

std::string SubtypeUtils::GetSubtypeLocalizationKey(CardSubtype subtype) {
    switch (subtype) {
        case CardSubtype::Spell:
            return "enum.brisel.enums.CardTypes.Spell";
        case CardSubtype::Support:
            return "enum.brisel.enums.Subtypes.Asset";
        case CardSubtype::All_Creature_Types:
            return "enum.brisel.enums.Subtypes.OmniType";
        default: {
            std::string name = ToString(subtype);
            // These keys have no underscores: `Dark_Elf` gives a key that ends in `DarkElf`.
            std::erase(name, '_');
            return "enum.brisel.enums.Subtypes." + name;
        }
    }
}
