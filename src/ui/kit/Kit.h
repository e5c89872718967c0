#pragma once
// What nearly every window uses; the rest of the kit is included by name.
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/InputField.h"
#include "ui/kit/ScrollList.h"
