#pragma once

#include <memory>
#include <vector>

#include "match/protocol/Messages.h"

// The events that are open while a match's history is read. It is kept from queue to queue, because an event may close
// in a later one.
class HeaderStack {
public:
    using Item = std::shared_ptr<CcgRpc::HistoryItem>;

    // The header of the innermost open event; none outside of events.
    Item Current() const { return _headers.empty() ? nullptr : _headers.back(); }
    size_t Depth() const { return _headers.size(); }
    void Open(Item header) { _headers.push_back(std::move(header)); }
    // False when there is no open event.
    bool Close();
    // A full state brings the events that led up to it. Those still open there replace the open ones, each with the
    // state's own item as its header. Without such events nothing changes.
    void Restore(const Item& fullState);

private:
    std::vector<Item> _headers;
};
