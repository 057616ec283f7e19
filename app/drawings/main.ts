import './cad-files/dxf-export'
import './cad-files/wall-overlay'
