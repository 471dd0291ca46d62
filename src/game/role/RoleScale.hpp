#pragma once

#include <map>

// How large a figure stands on the battlefield, by its model number; 1 for those that are not
// named.
namespace RoleScale {

inline const std::map<int, double> scale = [] {
    std::map<int, double> scales;
    const auto are = [&scales](double size, std::initializer_list<int> models) {
        for (const int model : models) scales[model] = size;
    };
    are(0.75, {12, 25, 29, 31, 38, 39, 40, 43});
    are(0.91, {18});
    are(1.2, {34, 41, 42});
    are(-1, {16}); // drawn the other way round
    are(1, {3, 4, 5, 6, 7, 8, 9, 10, 14, 15, 17, 19, 20, 21, 24, 27, 44, 45, 47, 48, 49, 53});
    return scales;
}();

} // namespace RoleScale
