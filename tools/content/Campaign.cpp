#include "Content.hpp"

void makeCampaign(Content&) {}
