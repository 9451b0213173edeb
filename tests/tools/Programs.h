#pragma once

#include <cstdio>
#include <string>

#include <sys/wait.h>

struct TRun {
    int ExitCode; // signed, because the tools return negative codes
    std::string Output;
};

// Runs a program of this build, or any program if "name" is an absolute path. The shell reads the arguments,
// so the caller has to quote them.
inline TRun RunProgram(const std::string &name, const std::string &arguments) {
    const std::string program = name.starts_with('/') ? name : PROGRAM_FOLDER "/" + name;
    std::FILE *pipe = popen(("'" + program + "' " + arguments + " 2>&1").c_str(), "r");
    TRun run{0, {}};
    for (int c; pipe && (c = std::fgetc(pipe)) != EOF;)
        run.Output += static_cast<char>(c);
    const int status = pclose(pipe);
    run.ExitCode = WIFEXITED(status) ? static_cast<signed char>(WEXITSTATUS(status)) : -128;
    return run;
}
