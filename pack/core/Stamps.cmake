# Writes a table of what every folder of pack/ holds, as one hash each: the pack makes a group's files again when one of
# its folders changed. The format of library files has a hash, too, as the client refuses files of another format.
file(GLOB folders RELATIVE ${SOURCE} ${SOURCE}/*)
set(rows "")
foreach(folder ${folders})
    if(IS_DIRECTORY ${SOURCE}/${folder})
        file(GLOB_RECURSE files RELATIVE ${SOURCE} ${SOURCE}/${folder}/*)
        list(SORT files)
        set(hashes "")
        foreach(path ${files})
            file(SHA256 ${SOURCE}/${path} hash)
            string(APPEND hashes "${path} ${hash} ")
        endforeach()
        string(SHA256 hash "${hashes}")
        string(APPEND rows "    {\"${folder}\", \"${hash}\"},\n")
    endif()
endforeach()
file(SHA256 ${SOURCE}/../src/base/LibraryFile.cpp hash)
string(APPEND rows "    {\"LibraryFile\", \"${hash}\"},\n")
file(WRITE ${OUTPUT} "#include \"pack/core/Stamps.h\"

const std::map<std::string, std::string> FOLDER_STAMPS = {
${rows}};
")
