#include "Content.hpp"
void makeQuests(Content&) {}
