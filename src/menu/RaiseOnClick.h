#pragma once

#include <initializer_list>
#include <utility>

#include "engine/ui/Button.h"

// Lets each button raise an event of `owner`. Buttons that a template leaves out are passed over.
void RaiseOnClick(Component& owner, std::initializer_list<std::pair<Ref<Button>, const Event<>&>> buttons);
