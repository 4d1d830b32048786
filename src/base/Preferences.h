#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The preference store: small values by key, for the main thread. Writes go to memory and reach the file after a
// second and at the end. A value of another type than asked for counts as missing.
namespace Preferences {

int32_t GetInt(std::string_view key, int32_t otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = {});
void SetInt(std::string_view key, int32_t value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);
// Nothing happens without the old key. What the new one has already stays.
void Rename(std::string_view key, std::string_view to);
void DeleteEndingWith(std::string_view end);
void DeleteAll();
// For a text that must never be lost. Its copy is in another file, from which it comes back when that of the
// preferences is damaged or gone. Only `DeleteAll` deletes the copy.
void KeepCopy(std::string_view key);

// For the end of the client and for what must not be lost.
void SaveNow();
// Called once a frame; writes when something has been waiting for a second.
void SaveWhenDue();
// Forgets what is in memory and reads the file of the current persistent folder.
void Reload();

}  // namespace Preferences
