#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "base/Preferences.h"
#include "base/Ptr.h"

// One setting that is kept between runs.
class IUserSetting : public Record {
public:
    virtual void LoadFromPrefs(int32_t loadedVersion) = 0;
    virtual void WriteToPrefs() = 0;
    virtual Ptr<IUserSetting> Copy() const = 0;
};

// Knows its key in the preference store and its default. Until it is loaded or set, the value is false, 0 or empty.
template <class T>
class UserSetting final : public IUserSetting {
public:
    using SaveAction = std::function<void()>;
    using LoadFunction = std::function<T(int32_t loadedVersion)>;

    // The two functions replace the usual way into the store and out of it.
    explicit UserSetting(std::string keyName, T defaultValue = T(), SaveAction saveOverride = nullptr,
                         LoadFunction loadOverride = nullptr)
        : _defaultValue(std::move(defaultValue)),
          _keyName(std::move(keyName)),
          _saveOverride(std::move(saveOverride)),
          _loadOverride(std::move(loadOverride)) {}

    const T& Value() const { return _value; }
    operator const T&() const { return _value; }
    // Reaches the store at once or with the next save of all settings.
    void SetValue(T value, bool autoSave = false) {
        _value = std::move(value);
        if (autoSave)
            WriteToPrefs();
    }

    void LoadFromPrefs(int32_t loadedVersion) override {
        _value = _loadOverride ? _loadOverride(loadedVersion) : Read(_defaultValue);
    }
    void WriteToPrefs() override {
        if (_saveOverride)
            _saveOverride();
        else
            Write(_value);
    }
    Ptr<IUserSetting> Copy() const override { return Make<UserSetting>(*this); }

private:
    bool Read(bool otherwise) const { return Preferences::GetInt(_keyName, otherwise) != 0; }
    int32_t Read(int32_t otherwise) const { return Preferences::GetInt(_keyName, otherwise); }
    float Read(float otherwise) const { return Preferences::GetFloat(_keyName, otherwise); }
    std::string Read(const std::string& otherwise) const { return Preferences::GetText(_keyName, otherwise); }

    void Write(bool value) const { Preferences::SetInt(_keyName, value); }
    void Write(int32_t value) const { Preferences::SetInt(_keyName, value); }
    void Write(float value) const { Preferences::SetFloat(_keyName, value); }
    void Write(const std::string& value) const { Preferences::SetText(_keyName, value); }

    T _value{};
    T _defaultValue;
    std::string _keyName;
    SaveAction _saveOverride;
    LoadFunction _loadOverride;
};

using UserSettingBool = UserSetting<bool>;
using UserSettingInt = UserSetting<int32_t>;
using UserSettingFloat = UserSetting<float>;
using UserSettingString = UserSetting<std::string>;
