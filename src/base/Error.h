#pragma once
#include <functional>
#include <stdexcept>
#include <string>

// An error with the number that players quote when they report it: "Error #2004: text".
class Error : public std::runtime_error {
public:
    Error(int number, const std::string& text);
    const int number;
};

// Runs everything that is triggered from outside (input, timer, socket, load, tick). An exception is reported, and the
// client goes on. Returns false if `work` threw an exception.
bool guarded(const std::function<void()>& work);

// Sets who receives the text of every exception that guarded() catches, with its stack trace in the following lines.
// Each kind is sent once. The first errors before a receiver is set are kept and sent then.
void takeErrors(std::function<void(const std::string&)> taker);

// The text without its numbers and ids: errors that differ only in these are of one kind.
std::string kindOfError(const std::string& text);
