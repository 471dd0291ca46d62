#include "Content.hpp"

void makeHeroes(Content&) {}
