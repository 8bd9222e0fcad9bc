#pragma once

#include <string>

namespace ombrik {

// What players are asked at home whose run was interrupted: in the campaign, against a boss and in the tower.
std::string TellQuestions();

}  // namespace ombrik
