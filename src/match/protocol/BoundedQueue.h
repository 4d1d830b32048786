#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>

// Hands values from one thread to the next, in order. Who is too far ahead waits, so the queue stays small.
template <class T>
class BoundedQueue {
public:
    explicit BoundedQueue(size_t maxSize) : _maxSize(maxSize) {}

    // False once the queue is closed.
    bool Push(T value, size_t size) {
        std::unique_lock lock(_lock);
        _hasChanged.wait(lock, [this] { return _isClosed || _size < _maxSize; });
        return Add(std::move(value), size);
    }
    // Does not wait: false also when the queue is full.
    bool TryPush(T value, size_t size) {
        std::lock_guard lock(_lock);
        return _size < _maxSize && Add(std::move(value), size);
    }
    // None once the queue is closed and empty.
    std::optional<T> Pop() {
        std::unique_lock lock(_lock);
        _hasChanged.wait(lock, [this] { return _isClosed || !_entries.empty(); });
        return Remove();
    }
    std::optional<T> TryPop() {
        std::lock_guard lock(_lock);
        return Remove();
    }
    void Close() {
        std::lock_guard lock(_lock);
        _isClosed = true;
        _hasChanged.notify_all();
    }

private:
    struct Entry {
        T Value;
        size_t Size;
    };

    bool Add(T value, size_t size) {
        if (_isClosed)
            return false;
        _entries.push_back({std::move(value), size});
        _size += size;
        _hasChanged.notify_all();
        return true;
    }
    std::optional<T> Remove() {
        if (_entries.empty())
            return std::nullopt;
        Entry entry = std::move(_entries.front());
        _entries.pop_front();
        _size -= entry.Size;
        _hasChanged.notify_all();
        return std::move(entry.Value);
    }

    std::mutex _lock;
    std::condition_variable _hasChanged;
    std::deque<Entry> _entries;
    size_t _size = 0;
    size_t _maxSize;
    bool _isClosed = false;
};
