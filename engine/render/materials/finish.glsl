// Each channel bends towards its brightest on its own, so that what is brightly lit turns yellow before it turns white,
// never pink; some of that is held back, or walls near a lamp would lose their colour. Only lamps themselves are white.
vec3 shoulder(vec3 light) {
    vec3 over = max(light - 0.72, 0.0) / 0.28;
    return min(light, 0.72) + 0.28 * over / (1.0 + over);
}

// From light to what a screen shows: exposure and colour filter, saturation, the shoulder, the screen's curve and contrast.
vec3 finish(vec3 light) {
    light *= materialParams.grade.rgb;
    light = max(mix(vec3(dot(light, vec3(0.3, 0.6, 0.1))), light, materialParams.grade.a), 0.0);
    float peak = max(max(light.r, light.g), light.b);
    float held = shoulder(vec3(peak)).r, white = peak * peak * 0.16;
    light = mix(light * (held / max(peak, 0.0001)), shoulder(light), 0.6);
    white *= white;
    light = mix(light, vec3(held), 0.5 * white / (1.0 + white));
    vec3 root = sqrt(light), quarter = sqrt(root);
    vec3 shown = 0.585122381 * root + 0.783140355 * quarter - 0.368262736 * sqrt(quarter);
    return shown + materialParams.contrast * shown * (1.0 - shown) * (2.0 * shown - 0.9);
}
