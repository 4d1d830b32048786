/*
 * Each frame, the side to light is read from the two avatar zones and _side moves towards it at a
 * steady pace. Show then derives the lamp's place and strength and both dusks from _side alone, so
 * nothing else has to be kept in step. The board is looked up on creation, before any frame asks
 * it for a zone.
 */
#include "match/board/mat/TurnLight.h"

#include <algorithm>
#include <cmath>

#include "audio/AudioPlaybackManager.h"
#include "engine/GameTime.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"

DESCRIBE(TurnLight, _lamp, _nearDusk, _farDusk);

void TurnLight::Created() {
    _board = Object().GetComponentInParents<BoardState>(Inactive::Include);
    Show();
}

void TurnLight::EachFrame() {
    constexpr float SecondsAcross = 0.6f;
    auto isTheirTurn = [this](PlayerControllerType side) {
        const auto avatar = _board->FindAvatarZone(side);
        return avatar && avatar->GetPlayerState()->IsMyTurn;
    };
    // While neither side has the turn, the target is _side itself, so the light rests where it is.
    const float target = isTheirTurn(PlayerControllerType::Player)     ? 1
                         : isTheirTurn(PlayerControllerType::Opponent) ? 0
                                                                       : _side;
    if (_side == target)
        return;
    // A full 1 here means that the light is about to leave the player's end; its way back makes no
    // sound.
    if (_side == 1)
        AudioPlaybackManager::PlayGenericEvent("board_light_leaves");
    const float step = GameTime::Delta() / SecondsAcross;
    _side += std::clamp(target - _side, -step, step);
    Show();
}

void TurnLight::Show() const {
    // Above and below the middle of the table.
    constexpr float FarPlace = 12, NearPlace = -12.5f;
    // The curve slows the light at both ends: 0.25 becomes about 0.16. Halfway it gives 0.5, where
    // the lamp's alpha is down to 0.35 and each dusk has 0.275.
    const float eased = _side * _side * (3 - 2 * _side);
    const Vector3 place = _lamp->Transform().LocalPosition();
    _lamp->Transform().SetLocalPosition({place.x, std::lerp(FarPlace, NearPlace, eased), place.z});
    // The light is weaker while it crosses the lanes, which stay darker than the creatures.
    constexpr float OverTheLanes = 0.35f;
    _lamp->OwnMaterial()->SetFloat("_alpha", std::lerp(OverTheLanes, 1.f, std::abs((2 * eased) - 1)));
    constexpr float Darkest = 0.55f;
    for (const auto& [dusk, part] : {std::pair(_nearDusk, 1 - eased), std::pair(_farDusk, eased)}) {
        dusk->SetColour(Colour::White.WithAlpha(Darkest * part));
        dusk->Object().SetActive(part > 0);
    }
}
