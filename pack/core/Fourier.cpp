/*
 * Transforms complex values in place: run() puts them into bit-reversed order, then joins blocks
 * of 1, 2, 4 and so on into blocks twice as long. The constructor prepares the order and the
 * factors, which later calls only read.
 */
#include "pack/core/Fourier.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using Complex = std::complex<float>;

Fourier::Fourier(int size) : _size(size), _turns(size / 2), _places(size) {
    for (int i = 0; i < size / 2; ++i) {
        double angle = -2 * std::numbers::pi * i / size;
        _turns[i] = {float(std::cos(angle)), float(std::sin(angle))};
    }
    // Counts with the carry going down from the highest bit: size 8 gives 0, 4, 2, 6, 1, 5, 3, 7.
    for (int i = 1, place = 0; i < size; ++i) {
        int bit = size / 2;
        for (; place & bit; bit /= 2) place ^= bit;
        place ^= bit;
        _places[i] = place;
    }
}

void Fourier::run(Complex* values) const {
    for (int i = 0; i < _size; ++i) {
        // Swaps each pair once; a second swap would undo it.
        if (i < _places[i]) std::swap(values[i], values[_places[i]]);
    }
    for (int half = 1; half < _size; half *= 2) {
        int step = _size / (2 * half);
        for (int start = 0; start < _size; start += 2 * half) {
            for (int i = 0; i < half; ++i) {
                Complex a = values[start + i];
                Complex b = values[start + i + half];
                Complex turn = _turns[i * step];
                // Written out: std::complex's operator checks for infinities each time.
                Complex turned{b.real() * turn.real() - b.imag() * turn.imag(),
                               b.real() * turn.imag() + b.imag() * turn.real()};
                values[start + i] = a + turned;
                values[start + i + half] = a - turned;
            }
        }
    }
}

void Fourier::back(Complex* values) const {
    run(values);
    // Reversing all but value 0 turns the forward result into the backward one: of 8 values, 1
    // changes places with 7.
    std::reverse(values + 1, values + _size);
}
