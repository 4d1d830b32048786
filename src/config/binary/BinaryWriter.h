#pragma once

#include <string>

#include "base/Ptr.h"

// A record and everything below it in the shipped form, without the fields that this form leaves out. A record that
// stands in several places is written once.
std::string WriteBinaryForm(const Record& root);
