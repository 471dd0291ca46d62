#pragma once

namespace engine {
class Image;
class Label;
} // namespace engine

// A place in a ranking: a medal for the first three, a number for all others, and "--" for who
// isn't ranked (0).
void showRank(engine::Image& medal, engine::Label& number, int place);
