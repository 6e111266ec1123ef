#include "engine/data/spare.h"

#include "engine/data/nameless_file.h"

namespace Engine {

Spare::Spare(std::string bytes)
{
    const NamelessFile file;
    if (file.Write(0, bytes)) first = file.Show(bytes.size());
    if (first) return;
    const auto kept = std::make_shared<const std::string>(std::move(bytes));
    first = {kept, kept->data()};
}

}
