/*
 * Keeps values in a deque with the newest in front, so popBack gives them in order of arrival and
 * popFront the latest first. An empty list gives an empty optional.
 */
#pragma once

#include <deque>
#include <optional>
#include <utility>

// A queue that is filled at the front and emptied from either end.
template <class T>
class List
{
public:
    void pushFront(T value) { values_.push_front(std::move(value)); }

    std::optional<T> popFront()
    {
        if (values_.empty()) return {};
        // The value is moved out first, because popping destroys the element.
        std::optional<T> value = std::move(values_.front());
        values_.pop_front();
        return value;
    }

    std::optional<T> popBack()
    {
        if (values_.empty()) return {};
        std::optional<T> value = std::move(values_.back());
        values_.pop_back();
        return value;
    }

    int size() const { return static_cast<int>(values_.size()); }

private:
    std::deque<T> values_;
};
