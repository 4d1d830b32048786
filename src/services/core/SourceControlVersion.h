#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Which build this is.
namespace SourceControlVersion {

inline constexpr uint32_t ChangeList = 317092;
inline constexpr std::string_view Stream = "qa";
inline constexpr int32_t BuildCounter = 1070;
inline constexpr std::string_view MajorVersion = "db-630167952";
inline constexpr uint32_t DevChangeList = 312400;
inline constexpr uint32_t QaChangeList = 317092;
inline constexpr uint32_t ReleaseChangeList = 234772;

// The largest of the change lists above.
uint32_t GetChangelist();
// "317092"; for testers "Qa 317092.312400".
std::string GetVersionString();

}  // namespace SourceControlVersion
