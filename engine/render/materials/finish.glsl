// From light to what a screen shows: exposure and colour filter, saturation, a soft shoulder that keeps the hue (walls
// near a lamp stay peach and only the lamp itself turns white), the screen's curve and contrast.
vec3 finish(vec3 light) {
    light *= materialParams.grade.rgb;
    light = max(mix(vec3(dot(light, vec3(0.3, 0.6, 0.1))), light, materialParams.grade.a), 0.0);
    float peak = max(max(light.r, light.g), light.b), over = max(peak - 0.72, 0.0) / 0.28;
    float held = min(peak, 0.72) + 0.28 * over / (1.0 + over);
    light = mix(light * (held / max(peak, 0.0001)), vec3(held), 0.8 * over / (over + 9.0));
    vec3 root = sqrt(light), quarter = sqrt(root);
    vec3 shown = 0.585122381 * root + 0.783140355 * quarter - 0.368262736 * sqrt(quarter);
    return shown + materialParams.contrast * shown * (1.0 - shown) * (2.0 * shown - 0.9);
}
