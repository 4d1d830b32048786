#pragma once

#include <functional>

#include "config/Card.h"
#include "rules/effects/ActionArguments.h"

// Effects that a test writes itself, in place of the actions of content.
using TestEffect = std::function<void(const ActionArguments& arguments)>;

Ptr<::Effect> MakeEffect(TestEffect run);
// What answers the event, for a card, a lane or a scenario to have.
Ptr<TriggeredEffect> MakeAnswer(EffectTriggerType type, TestEffect run);
// Adds it to the card's text. Cards that lie there already don't have it.
TriggeredEffect& Answer(Card& card, EffectTriggerType type, TestEffect run);
