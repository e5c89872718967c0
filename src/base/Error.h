#pragma once
#include <functional>
#include <stdexcept>
#include <string>

// A failure with the number under which players report it: "Error #2004: text".
class Error : public std::runtime_error {
public:
    Error(int number, const std::string& text);
    const int number;
};

// Every way in from outside (input, timer, socket, load, tick) runs its work through here: a failure is reported, and
// the client goes on. True when the work came to its end.
bool guarded(const std::function<void()>& work);

// Takes the text of every failure that nobody caught, with the functions that led there in lines of their own. Each
// kind comes once. Those from before there was a taker are kept for him.
void takeErrors(std::function<void(const std::string&)> taker);

// Texts that differ only in numbers and ids are the same failure.
std::string kindOfError(const std::string& text);
