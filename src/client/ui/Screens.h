/*
 * Declares the registration of screen names; a reference needs only the forward declaration.
 */
#pragma once
class ViewController;

void nameScreens(ViewController& views);
