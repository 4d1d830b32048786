#pragma once

#include "services/core/ServiceHandlers.h"

// The dialogs that answer for the windows of a later floor until these are there.
ServiceHandlers PlainDialogs();
