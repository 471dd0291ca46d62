#pragma once

#include <map>
#include <string>

// Frames from the start of a skill to its hit, for those that take their time.
inline const std::map<std::string, int, std::less<>> SkillDelay{
    {"skill_30_1", 10}, {"skill_fs_6", 30}, {"skill_fs_7", 10}, {"skill_glr_5", 5}};
