#pragma once
#include <complex>
#include <vector>

// A fast Fourier transform of one length, a power of two. Neither direction scales: run() and back() together multiply
// the values by that length.
class Fourier {
public:
    explicit Fourier(int size);
    void run(std::complex<float>* values) const;   // in place
    void back(std::complex<float>* values) const;  // in place

private:
    int _size;
    std::vector<std::complex<float>> _turns;
    std::vector<int> _places;
};
