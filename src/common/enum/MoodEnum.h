#pragma once

// The face of the tutorial's guide: a step's "mood".
enum class MoodEnum : int { NEUTRAL = 0, SERIOUS = 1, SMILE = 2, SURPRISED = 3 };
