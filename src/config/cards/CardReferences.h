#pragma once

#include "config/effects/Conditionals.h"
#include "config/effects/Roles.h"

// A card named in content, perhaps one that is only known when an effect runs.
struct ICardReference : Record {
    DESCRIBED(ICardReference, Record)
    virtual int32_t GetSpecificCardId() const = 0;
    virtual void SetToSpecificCard(int32_t cardIdValue) = 0;
};

ENUM(EditorCardReferenceStyle, int32_t, Specific, ByRoleType, RandomFromSelector, ChosenCustomUiCard);

// The rules of a match find the card that it means.
struct EditorCardReference : ICardReference {
    DESCRIBED(EditorCardReference, ICardReference)

    EditorCardReferenceStyle ReferenceStyle = EditorCardReferenceStyle::Specific;
    int32_t CardIdReference = 0;
    ::CardRole CardRole = CardRole::Self;
    std::vector<Ptr<ICollectionConditionalExpression>> RandomCreationSelectors;
    int32_t CustomUiCardIndex = 0;

    EditorCardReference() = default;
    explicit EditorCardReference(int32_t cardIdValue) : CardIdReference(cardIdValue) {}
    explicit EditorCardReference(::CardRole cardRole)
        : ReferenceStyle(EditorCardReferenceStyle::ByRoleType), CardRole(cardRole) {}

    int32_t GetSpecificCardId() const override { return CardIdReference; }
    void SetToSpecificCard(int32_t cardIdValue) override;
};

struct SimpleCardReference : ICardReference {
    DESCRIBED(SimpleCardReference, ICardReference)

    int32_t CardIdReference = 0;

    int32_t GetSpecificCardId() const override { return CardIdReference; }
    void SetToSpecificCard(int32_t cardIdValue) override { CardIdReference = cardIdValue; }
};

struct NamedEditorCardReference {
    DESCRIBED(NamedEditorCardReference)

    std::string Name;
    EditorCardReference CardReference;
};

// Binds a numbered tag of a card's text to another card.
struct DynamicTagReference {
    DESCRIBED(DynamicTagReference)

    EditorCardReference ResourceReference;
    int32_t DynamicTagValue = 0;
};
