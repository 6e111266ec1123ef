# Turns the materials into lists of bytes that sources of engine/render include: "solid.inc".
find_program(MATC matc REQUIRED)
set(compiled ${CMAKE_BINARY_DIR}/materials)
set(here ${CMAKE_CURRENT_LIST_DIR})
file(MAKE_DIRECTORY ${compiled})

# Phones would read and reckon every number as a half, whatever a material asks of the compiler: too coarse for pixels,
# places and shadows. So the texts for them are changed, at their length. Texels and whole numbers stay short.
# The compiler writes into a pipe, since it is content with half a file when the disk is full. When it fails, nothing
# comes out, and the pipe doesn't tell.
function(material name source)    # material(name source [options of the compiler...])
    add_custom_command(OUTPUT ${compiled}/${name}.inc
        COMMAND ${MATC} --platform all --api opengl ${ARGN} --output /dev/stdout ${source}
            | LC_ALL=C sed -E "s/mediump (float|vec)/highp   \\1/g"
            | od -An -v -tu1 | sed -E "s/[0-9]+/&,/g" > ${compiled}/${name}.inc
        COMMAND test -s ${compiled}/${name}.inc
        DEPENDS ${source} ${here}/finish.glsl VERBATIM)
    target_sources(render PRIVATE ${compiled}/${name}.inc)
endfunction()

function(surface name blending)    # the one surface of all models, as one of its kinds
    if("--define=BAKED" IN_LIST ARGN)
        set(uv1 "uv1, ")
        set(lightmap "{ type : sampler2d, name : light }, { type : sampler2d, name : direction },")
    else()
        set(streets "{ type : sampler2d, name : lampsAbove }, { type : float4, name : streets },")
    endif()
    configure_file(${here}/surface.mat.in ${compiled}/${name}.mat @ONLY)
    material(${name} ${compiled}/${name}.mat ${ARGN})
endfunction()

configure_file(${here}/finish.glsl ${compiled}/finish.glsl COPYONLY)
surface(solid opaque)
surface(masked masked)
surface(matte opaque --define=MATTE)
surface(leaves masked --define=MATTE)
surface(baked_solid opaque --define=BAKED)
surface(baked_masked masked --define=BAKED)
surface(baked_matte opaque --define=BAKED --define=MATTE)
surface(baked_leaves masked --define=BAKED --define=MATTE)
surface(clear transparent --define=CLEAR)
surface(person opaque --define=PERSON)
material(contact ${here}/contact.mat)
material(sprite ${here}/sprite.mat)
material(film ${here}/film.mat)
material(caster ${here}/caster.mat)
material(sky ${here}/sky.mat)
material(board ${here}/board.mat)
material(screen ${here}/screen.mat)
material(overlay ${here}/overlay.mat)
target_include_directories(render PRIVATE ${compiled})
