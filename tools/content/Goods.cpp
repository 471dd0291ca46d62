#include "Content.hpp"

void makeGoods(Content&) {}
