#pragma once
// The components that nearly every window uses. Include other components one by one.
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/InputField.h"
#include "ui/kit/ScrollList.h"
