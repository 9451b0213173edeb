#pragma once

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

#include "tests/tools/Programs.h"
#include "tests/tools/TemporaryFolder.h"

// Builds a sample project with the sample toolchain, in a temporary folder that is deleted together with the
// object. The test's CMake line must contain "NEEDS toolchain sample_chips". DebugFile() returns the paths of
// the build products: DebugFile(".map") for the project, DebugFile("main.lst") for the source file "main".
class TSampleProgram {
public:
    TSampleProgram(const std::string &project, const std::string &chip) : m_Name(project) {
        std::filesystem::copy(std::filesystem::path(SOURCE_FOLDER) / "sample/projects" / project, Folder());
        std::filesystem::create_directory(DebugFolder());
        Build(chip);
    }

    std::string Folder() const { return m_Folder.Path; }
    std::string DebugFolder() const { return m_Folder / "DEBUGFILE"; }
    std::string DebugFile(const std::string &name) const {
        return DebugFolder() + "/" + (name.starts_with('.') ? m_Name + name : name);
    }

private:
    void Build(const std::string &chip) {
        const std::string chipFiles = PROGRAM_FOLDER "/Library/CHIPLIB/";
        std::string objects = "main.o\n";
        for (const auto &entry : std::filesystem::directory_iterator(Folder())) {
            const std::string name = entry.path().stem(), extension = entry.path().extension();
            if (extension != ".asm" && extension != ".c") continue;
            const std::string options =
                "\n--cpu " + chip + "\n-I " PROGRAM_FOLDER "/Include\n-I " + chipFiles + "\n-e ";
            if (extension == ".c") Run("Fenncc", entry.path().string() + options + DebugFile(name + ".CERR"));
            Run("Fennasm", (extension == ".c" ? DebugFile(name + ".s") : entry.path().string()) + options +
                               DebugFile(name + ".AERR") + "\n-l");
            if (name != "main") objects += name + ".o\n";
        }
        Run("Fennlink", "-C " + chipFiles + chip + "_FalxXX.CFG\n--cpu " + chip + "\n--nullcode 3FFF\n" +
                            objects + "-o " + DebugFile(".cds") + "\n" + chipFiles + "runtimeCorvo_" + chip +
                            ".lib");
    }

    void Run(const std::string &tool, const std::string &options) {
        const std::string responseFile = DebugFile("options.txt");
        std::ofstream(responseFile) << "--project-dir " << Folder() << "\n" << options << "\n";
        const TRun run = RunProgram("Library/CHIPLIB/" + tool, "--collectivefile '" + responseFile + "'");
        if (run.ExitCode != 0) throw std::runtime_error(tool + " failed for " + m_Name + ": " + run.Output);
        std::filesystem::remove(responseFile);
    }

    std::string m_Name;
    TemporaryFolder m_Folder;
};
