// From light to what a screen shows: exposure and colour filter, saturation, a soft shoulder so that nothing burns out,
// the screen's curve and contrast.
vec3 finish(vec3 light) {
    light *= materialParams.grade.rgb;
    light = max(mix(vec3(dot(light, vec3(0.3, 0.6, 0.1))), light, materialParams.grade.a), 0.0);
    vec3 over = max(light - 0.72, 0.0) / 0.28;
    light = min(light, 0.72) + 0.28 * over / (1.0 + over);
    vec3 half1 = sqrt(light), quarter = sqrt(half1);
    vec3 shown = 0.585122381 * half1 + 0.783140355 * quarter - 0.368262736 * sqrt(quarter);
    return shown + materialParams.contrast * shown * (1.0 - shown) * (2.0 * shown - 0.9);
}
