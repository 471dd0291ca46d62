#pragma once

// What a map holds under a key, or nothing.
template <class Map, class Key>
auto* findIn(Map& map, const Key& key)
{
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// How many of something a map counts.
template <class Map, class Key>
int countIn(const Map& map, const Key& key)
{
    const int* const num = findIn(map, key);
    return num ? *num : 0;
}
