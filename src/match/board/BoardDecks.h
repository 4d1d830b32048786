#pragma once

#include <string>

#include "assets/CardBackAssetManager.h"
#include "engine/Component.h"
#include "match/board/PerPlayer.h"

// Both decks on the table, which show the backs of their players' cards.
class BoardDecks : public Component {
    DESCRIBED(BoardDecks, Component)

public:
    PerPlayer<Ref<MeshRenderer>> DeckMeshRenderer;

    // The deck shows once its back has arrived.
    void LoadCardBackVisual(const std::string& asset, PlayerControllerType side);
    void SetDecksEnabled(bool isEnabled);

private:
    struct DeckBack {
        CardBackAssetManager::Receipt Receipt;
        RoutineHandle Loading;
    };

    void Destroyed() override;
    Routine ShowDeckBack(Ref<CardBackAssetManager> backs, PlayerControllerType side);

    PerPlayer<DeckBack> _deckBacks;
};
