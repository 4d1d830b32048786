#pragma once

#include "base/Log.h"
#include "engine/SceneObject.h"

// The client's log for those who have the object at hand that a line is about. In reserve.
namespace Logger {

inline std::string NameOf(const SceneObject* object) {
    return object ? object->Name() : std::string();
}

inline void Log(std::string message, const SceneObject* about = nullptr) {
    ::Log::Info(std::move(message), NameOf(about));
}
inline void LogWarning(std::string message, const SceneObject* about = nullptr) {
    ::Log::Warning(std::move(message), NameOf(about));
}
inline void LogError(std::string message, const SceneObject* about = nullptr) {
    ::Log::Error(std::move(message), NameOf(about));
}

}  // namespace Logger
