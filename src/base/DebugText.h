#pragma once

#include <string>

#include "base/Fields.h"

// The value in one line: "0.5", "(1, 2, 3)", "Rare". Nothing for none; a record shows its class, a list its length:
// "[3]".
std::string ToDebugText(const FieldType& type, const void* value);

// A line for each field with its name and value, in order of declaration, also those for debug views only. Entries of
// records, lists and maps are indented below them, down to `mostDepth` levels.
std::string ToDebugText(const ClassInfo& info, const void* object, int mostDepth = 4);
