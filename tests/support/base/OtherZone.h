#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

// Until it goes, the system is in a zone such as "EST5".
class OtherZone {
public:
    explicit OtherZone(const char* zone) {
        if (const char* before = std::getenv("TZ"))
            _before = before;
        setenv("TZ", zone, 1);
        tzset();
    }
    OtherZone(const OtherZone&) = delete;
    ~OtherZone() {
        _before ? setenv("TZ", _before->c_str(), 1) : unsetenv("TZ");
        tzset();
    }

private:
    std::optional<std::string> _before;
};
