#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "base/ClassWide.h"
#include "engine/Event.h"

// What the client keeps for the account that is signed on, and not for the device. Another account begins anew, and so
// does one whose data was erased.
namespace AccountNotes {

// The preference of that name which belongs to the account. What earlier builds kept for the whole device, under
// the bare name, goes to whoever signs on first.
std::string KeyOf(std::string_view name);
// Called at each sign-on, also when the account is the same as before.
void Open(const std::string& ouid);
// The account keeps its id, but nothing that it has left here.
void Erase();
// Changes whenever the kept values begin anew, because of another account or an erasure.
int Generation();
// Raised then, so that classes forget the preferences that they have already read.
extern ClassWide<Event<>> OnAnother;

}  // namespace AccountNotes

// A value that a class keeps for the account until the process ends, also over new sign-ons. Always a static one:
//     static AccountWide<int> _lastChapter;
template <class T>
class AccountWide final {
public:
    T& operator*() {
        const int generation = AccountNotes::Generation();
        if (std::exchange(_kept->Generation, generation) != generation)
            _kept->Value = T();
        return _kept->Value;
    }
    T* operator->() { return &**this; }

private:
    struct Kept {
        int Generation = 0;
        T Value{};
    };
    ClassWide<Kept> _kept;
};
