/*
 * Starts the client and returns the result of Program::run() as exit code.
 */
#include "Castovar.h"
#include "platform/Program.h"

int main(int count, char** words) {
    return Program::run(count, words, "Castovar", startCastovar);
}
