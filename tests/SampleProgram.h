#pragma once

#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <vector>

extern char **environ;

// Runs a program with these arguments; gives its exit code, or -1 when it did not start or crashed.
inline int RunProgram(std::vector<std::string> command) {
    std::vector<char *> arguments;
    for (std::string &word : command)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    int status = 0;
    if (posix_spawn(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return -1;
    return waitpid(process, &status, 0) == process && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

// A sample project, assembled and linked by the sample toolchain in a private folder that goes away with
// the object. The test's CMake line needs "NEEDS toolchain". The files lie where a build of the IDE puts
// them: DebugFile(".dlst"), ".scd", ".cds", ".map" ... of the project, DebugFile("main.lst"), "main.equ",
// "main.ram" ... of a source.
class TSampleProgram {
public:
    TSampleProgram(const std::string &project, const std::string &chip) : m_Name(project) {
        std::string pattern = std::filesystem::temp_directory_path() / "sample-XXXXXX";
        if (!mkdtemp(pattern.data())) throw std::runtime_error("no temporary folder");
        m_Folder = std::filesystem::path(pattern);
        std::filesystem::copy(std::filesystem::path(SOURCE_FOLDER) / "sample/projects" / project, m_Folder);
        std::filesystem::create_directory(DebugFolder());
        Build(chip);
    }
    ~TSampleProgram() { std::filesystem::remove_all(m_Folder); }
    TSampleProgram(const TSampleProgram &) = delete;

    std::string Folder() const { return m_Folder; }
    std::string DebugFolder() const { return m_Folder / "DEBUGFILE"; }
    std::string DebugFile(const std::string &name) const {
        return m_Folder / "DEBUGFILE" / (name.starts_with('.') ? m_Name + name : name);
    }

private:
    void Build(const std::string &chip) {
        const std::string tools = std::string(PROGRAM_FOLDER) + "/Library/CHIPLIB/";
        std::string objects = "main.o\n";
        for (const auto &entry : std::filesystem::directory_iterator(m_Folder)) {
            if (entry.path().extension() != ".asm") continue;
            const std::string name = entry.path().stem();
            Run(tools + "Fennasm",
                entry.path().string() + "\n-l\n--cpu " + chip + "\n-e " + DebugFile(name + ".AERR"));
            if (name != "main") objects += name + ".o\n";
        }
        Run(tools + "Fennlink", "-C " + tools + chip + "_FalxXX.CFG\n--cpu " + chip + "\n--nullcode 3FFF\n" +
                                    objects + "-o " + DebugFile(".cds") + "\n" + tools + "runtimeCorvo_" +
                                    chip + ".lib");
    }

    void Run(const std::string &tool, const std::string &options) {
        const std::string responseFile = m_Folder / "options.txt";
        std::ofstream(responseFile) << "--project-dir " << Folder() << "\n" << options << "\n";
        if (RunProgram({tool, "--collectivefile", responseFile}) != 0)
            throw std::runtime_error(tool + " failed for " + m_Name + " in " + Folder());
        std::filesystem::remove(responseFile);
    }

    std::string m_Name;
    std::filesystem::path m_Folder;
};
