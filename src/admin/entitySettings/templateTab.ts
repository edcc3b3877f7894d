/**
 * A template tab is known by one of these four keys.
 */
export type TemplateTab = 'template-settings' | 'specification-details' | 'custom-specifications' | 'collection-details'
